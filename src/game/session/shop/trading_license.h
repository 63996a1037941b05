#pragma once

#include <vector>

#include "game/data/reward.h"

// The trading licence: for each of its 30 days a supply box, a free revive and gold, which wait until collected.
class TradingLicense {
public:
    static constexpr int days = 30;

    static std::vector<UIReward> GoodsFor(int dayCount);
    // Grants and returns what the last licence still owes.
    static std::vector<UIReward> Start();
    // Grants and returns the goods of all days owed; nothing if there are none.
    static std::vector<UIReward> Claim();
};
