#pragma once

#include <string>
#include <vector>

// The players' rankings as they were loaded last. None can be loaded yet.
class LeaderboardStatic {
public:
    inline static std::vector<std::string> LIST_LEADERBOARD_GLOBAL;
};
