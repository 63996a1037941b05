/*
 * Gathers the config objects behind one shared instance: callers fetch an object by its getter and
 * ask it for rows. Init assigns new contents to the members, and the getters return references to
 * them without loading on demand. Those references stay valid across Init, but pointers to rows
 * fetched earlier do not.
 */
#pragma once

#include "game/data/config/campaign_reward_config.h"
#include "game/data/config/item_config.h"
#include "game/data/config/level_config.h"
#include "game/data/config/product_config.h"
#include "game/data/config/progress_config.h"
#include "game/data/config/quest_config.h"
#include "game/data/config/shop_config.h"
#include "game/data/config/upgrade_config.h"

// The designer-edited tables in Data/Configs, loaded once at startup.
class UIConfig {
public:
    static UIConfig& Instance();

    // Running it again would drop the prices written into the product rows and the offers changed
    // by restocking.
    void Init();

    const UpgradeConfig& GetUpgradeConfig() const { return _upgradeConfig; }
    const ItemConfig& GetItemConfig() const { return _itemConfig; }
    const LevelConfig& GetLevelConfig() const { return _levelConfig; }
    // Expects hard mode levels, not campaign levels; Formula::GetCampaignLevelOfHardLevel converts
    // between them.
    const LevelConfig& GetLevelConfigHardMode() const { return _levelConfigHardMode; }
    const LootBoxConfig& GetLootBoxConfig() const { return _lootBoxConfig; }
    const IQuestConfig& GetQuestConfig() const { return _questConfig; }
    // Not const, because the store fills in price strings and availability at run time.
    IAPConfig& GetIAPConfig() { return _iapConfig; }
    const CampaignRewardConfig& GetCampaignRewardConfig() const { return _cmpRwConfig; }
    const BuffConfig& GetBuffConfig() const { return _buffConfig; }
    const DailyGiftConfig& GetDailyGiftConfig() const { return _dailyGiftConfig; }
    const UnlockProgConfig& GetUnlockConfig() const { return _unlockProConfig; }
    const TrainingConfig& GetPilotTrainingConfig() const { return _pilotTrainingConfig; }
    const BoostConfig& GetBoostConfig() const { return _boostConfig; }
    const EndlessConfig& GetEndlessConfig() const { return _endlessConfig; }
    // Not const, because restocking changes the offers in place.
    SupplyShopConfig& GetSupplyShopConfig() { return _supplyShopConfig; }
    // Gives the drone cards (DroneInfo); part costs and level caps for each step are in
    // DroneEvolveConfig.
    const DroneUpgradeConfig& GetDroneUpgradeConfig() const { return _droneUpdateConfig; }
    const DroneEvolveConfig& GetDroneEvolveConfig() const { return _droneEvolveConfig; }

    // Also the highest valid level, as levels count from 1.
    int GetLevelCount() const { return _levelConfig.GetLevelCount(); }
    int GetLevelHardModeCount() const { return _levelConfigHardMode.GetLevelCount(); }

private:
    UpgradeConfig _upgradeConfig;
    ItemConfig _itemConfig;
    LevelConfig _levelConfig;
    LootBoxConfig _lootBoxConfig;
    IQuestConfig _questConfig;
    IAPConfig _iapConfig;
    // Init does not assign this member, so it keeps what its default constructor sets up.
    CampaignRewardConfig _cmpRwConfig;
    BuffConfig _buffConfig;
    DailyGiftConfig _dailyGiftConfig;
    UnlockProgConfig _unlockProConfig;
    TrainingConfig _pilotTrainingConfig;
    BoostConfig _boostConfig;
    EndlessConfig _endlessConfig;
    SupplyShopConfig _supplyShopConfig;
    DroneUpgradeConfig _droneUpdateConfig;
    DroneEvolveConfig _droneEvolveConfig;
    LevelConfig _levelConfigHardMode;
};
