#pragma once

#include "game/core/localization_manager.h"

// A player's name for the screen. The stand-ins for a missing name are translated; real names never are.
inline std::string ShownName(const std::string& name) {
    if (!name.empty() && name != "Anonymous" && name != "Unnamed Pilot") return name;
    return Translate(name.empty() ? "Anonymous" : name);
}
