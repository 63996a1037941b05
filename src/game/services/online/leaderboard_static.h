#pragma once

#include <string>
#include <vector>

// The most recently loaded leaderboards. Loading isn't implemented yet.
class LeaderboardStatic {
public:
    inline static std::vector<std::string> LIST_LEADERBOARD_GLOBAL;
};
