#pragma once

#include <string>

namespace engine {

// Identifies this installation to servers. Generated randomly on first launch, so it reveals nothing about the machine.
// Survives clearing the preferences.
const std::string& DeviceId();

// The system language as a two-letter code, such as "vi"; "en" if unknown.
std::string DeviceLanguage();
// The region that the system is set to, such as "VN"; empty if there is none.
std::string DeviceRegion();

// Whether the device has a launcher for this application. On a desktop, that is a file "<package>.desktop".
bool IsAppInstalled(const std::string& package);

}   // namespace engine
