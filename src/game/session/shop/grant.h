#pragma once

#include "game/data/reward.h"
#include "game/services/analytics/analytics_names.h"

// Gives a reward to the player, truncating its amount.
void Grant(const UIReward& reward);
// Also reports gold or crystals as earned from that source.
void Grant(const UIReward& reward, Earn_gold goldSource, Earn_crystal crystalSource);
