#pragma once

#include <string>

namespace engine {

// What this installation is called towards the outside. It is drawn by chance at the first start and says nothing
// about the machine; clearing the preferences keeps it.
const std::string& DeviceId();

// The language that the player has set for the device, as its two letters: "vi". English if nobody knows.
std::string DeviceLanguage();

}   // namespace engine
