/*
 * Pays rewards through UIPlayerInfor; the overload with sources pays first, then reports the same
 * truncated amount, so 2.7 gold is given and reported as 2.
 */
#include "game/session/shop/grant.h"

#include "game/services/analytics/analytics_manager.h"
#include "game/session/ui_player_infor.h"

void Grant(const UIReward& reward) {
    UIPlayerInfor::Instance()->AddReward(reward.itemReward, static_cast<int>(reward.sumReward));
}

void Grant(const UIReward& reward, Earn_gold goldSource, Earn_crystal crystalSource) {
    Grant(reward);
    int amount = static_cast<int>(reward.sumReward);
    if (IsGold(reward.itemReward)) AnalyticsManager::EarnGold(goldSource, amount);
    if (IsCrystal(reward.itemReward)) AnalyticsManager::EarnCrystal(crystalSource, amount);
}
