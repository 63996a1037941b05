#pragma once

#include <functional>
#include <optional>

#include "game/data/reward.h"

// The gift calendar. It keeps no date: a gift is due while the day's login quest exists.
class DailyGift {
public:
    static int Day();   // of the next gift, from 0
    static bool CanClaim();
    // Grants the gift and removes the login quest, which `finishQuest` may first pay out. Returns nullopt if no gift is
    // due.
    static std::optional<UIReward> Claim(const std::function<void()>& finishQuest = {});
};
