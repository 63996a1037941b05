#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

// Settings that the operator publishes on the online service.
class RemoteSettings {
public:
    using Values = std::map<std::string, std::string>;   // values that aren't strings come as JSON text

    // Calls back in a later frame, with nullopt after a failure. Needs no login.
    static void Fetch(std::function<void(const std::optional<Values>&)> done);

    // Copies the published game switches into the preferences, which is where the game reads them. Those that aren't
    // published stay as they are.
    static void UpdateSwitches();
    // For a change of server.
    static void ForgetSwitches();
};
