#pragma once

#include <vector>

#include "game/data/names.h"
#include "game/data/reward.h"

// What winning a level gives: gold with the first star, pieces with the second, crystals with the third.
// The first three levels give boosters instead of crystals.
class CampaignRewardConfig {
public:
    // All of a level, for its card.
    std::vector<UIReward> GetAllLevelReward(int level) const;
    std::vector<UIReward> GetAllLevelHardModeReward(int level) const;
    // What is still to be won there.
    std::vector<UIReward> GetRewardLevel(int level) const;
    std::vector<UIReward> GetRewardLevelHardMode(int level) const;
    // What a battle has just won, after the win was recorded.
    std::vector<UIReward> GetRewardEndGame(int star, int level, int sessionStar, bool isHard) const;

    int GetSumRewardFromLevel(int level, ITEM_NAME item, bool isHard) const;
};
