#pragma once

#include <string>

// The game's files in a new folder of their own, which goes at the end; the clock stands at a known time.
class FreshProfile {
public:
    FreshProfile();
    ~FreshProfile();
    FreshProfile(const FreshProfile&) = delete;

    const std::string folder;

    static constexpr int noon = 1'700'049'600;   // 2023-11-15 12:00:00
};
