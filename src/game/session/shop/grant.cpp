#include "game/session/shop/grant.h"

#include "game/services/analytics/analytics_manager.h"
#include "game/session/ui_player_infor.h"

void Grant(const UIReward& reward) {
    UIPlayerInfor::Instance()->AddReward(reward.itemReward, static_cast<int>(reward.sumReward));
}

void Grant(const UIReward& reward, Earn_gold goldSource, Earn_crystal crystalSource) {
    Grant(reward);
    int amount = static_cast<int>(reward.sumReward);
    switch (reward.itemReward) {
        case ITEM_NAME::GOLD_SMALL_AMOUNT: return AnalyticsManager::EarnGold(goldSource, amount);
        case ITEM_NAME::CRYSTAL_SMALL_AMOUNT:
        case ITEM_NAME::CRYSTAL_MEDIUM_AMOUNT: return AnalyticsManager::EarnCrystal(crystalSource, amount);
        default: return;
    }
}
