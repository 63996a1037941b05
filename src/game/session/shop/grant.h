#pragma once

#include "game/data/reward.h"
#include "game/services/analytics/analytics_names.h"

inline bool IsGold(ITEM_NAME item) { return item == ITEM_NAME::GOLD_SMALL_AMOUNT; }
inline bool IsCrystal(ITEM_NAME item) {
    return item == ITEM_NAME::CRYSTAL_SMALL_AMOUNT || item == ITEM_NAME::CRYSTAL_MEDIUM_AMOUNT;
}

// Gives a reward to the player, truncating its amount.
void Grant(const UIReward& reward);
// Also reports gold or crystals as earned from that source.
void Grant(const UIReward& reward, Earn_gold goldSource, Earn_crystal crystalSource);
