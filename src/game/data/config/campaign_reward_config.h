#pragma once

#include <vector>

#include "game/data/names.h"
#include "game/data/reward.h"

// Rewards for winning a level: gold for the first star, pieces for the second, crystals for the third. The first three
// levels give boosters instead of crystals.
class CampaignRewardConfig {
public:
    // All of a level's rewards, for its card.
    std::vector<UIReward> GetAllLevelReward(int level) const;
    std::vector<UIReward> GetAllLevelHardModeReward(int level) const;
    // The rewards not yet earned.
    std::vector<UIReward> GetRewardLevel(int level) const;
    std::vector<UIReward> GetRewardLevelHardMode(int level) const;
    // The rewards that a battle just earned. Call after recording the win.
    std::vector<UIReward> GetRewardEndGame(int star, int level, int sessionStar, bool isHard) const;

    int GetSumRewardFromLevel(int level, ITEM_NAME item, bool isHard) const;
};
