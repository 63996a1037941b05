#pragma once

#include "game/core/upcall.h"

// What the services need from higher layers.
namespace upcall {

// Does nothing in a scene without a UI canvas.
inline constinit Upcall<void(const std::string& message, float seconds)> showToast;

}   // namespace upcall
