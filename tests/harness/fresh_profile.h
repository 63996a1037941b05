#pragma once

#include <string>

// Redirects the game's files to a temporary folder, deleted afterwards, fixes the clock at `noon` and resets
// Static::flags.
class FreshProfile {
public:
    FreshProfile();
    ~FreshProfile();
    FreshProfile(const FreshProfile&) = delete;

    const std::string folder;

    static constexpr int noon = 1'700'049'600;   // 2023-11-15 12:00:00
};
