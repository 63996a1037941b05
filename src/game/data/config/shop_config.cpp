/*
 * Finds rows by item, booster type or day in the loaded lists. Results refer into those lists, and
 * a miss gives null or an empty string.
 */
#include "game/data/config/shop_config.h"

#include "game/data/config/rows.h"

const std::string& LootBoxConfig::GetBGReward(ITEM_NAME item) const {
    // Static, because the returned reference must outlive the call.
    static const std::string noSprite;
    for (const auto* rewards : {&asset.listCommondReward, &asset.listRareReward, &asset.listEpic}) {
        if (const UIReward* found = FindRow(*rewards, &UIReward::itemReward, item)) return found->BGReward;
    }
    return noSprite;
}

const BuffItem* BuffConfig::GetConfig(ITEM_NAME item) const {
    return FindRow(asset.listBuffItem, &BuffItem::itemName, item);
}

const BoosterConfig* BoostConfig::GetBoosterConfig(BOOSTER_TYPE type) const {
    return FindRow(asset.listBooster, &BoosterConfig::type, type);
}

const DailyGiftCFG* DailyGiftConfig::GetGiftConfig(int day) const { return RowAt(asset.listDailyGiftCfg, day); }
