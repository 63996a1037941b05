/*
 * Reads tables by name from the config folder and hands each to the object that serves it. Init
 * must run before the tables are used, since building the instance loads nothing.
 */
#include "game/data/config/ui_config.h"

#include "platform/io/content.h"

namespace {

// Asset cannot be deduced from the name, so each call spells it out; it must fit the table of that
// name.
template <class Asset>
Asset Load(const std::string& name) {
    Asset asset;
    LoadContent("Data/Configs/" + name, asset);
    return asset;
}

}   // namespace

UIConfig& UIConfig::Instance() {
    static UIConfig instance;
    return instance;
}

void UIConfig::Init() {
    // UpgradeConfig, UnlockProgConfig and IQuestConfig process their table in a constructor; the
    // classes assigned from braces are aggregates that just store it as asset.
    _upgradeConfig = UpgradeConfig(Load<InventoryUpgradeConfig>("upgradeConfig"));
    _itemConfig = ItemConfig(Load<InventoryItem>("ListItem"));
    _levelConfig = {Load<InventoryLevel>("LevelConfig_formula2")};
    _lootBoxConfig = {Load<InventoryLootBox>("ListLootBox")};
    _buffConfig = {Load<InventBuff>("ListBuff")};
    _dailyGiftConfig = {Load<InventDailyGift>("ListDailyReward")};
    _unlockProConfig = UnlockProgConfig(Load<InventUnLockProgress>("ListUnlock"));
    _questConfig = IQuestConfig(Load<InventoryQuest>("QuestConfig"));
    _iapConfig = {Load<InventoryIAP>("IAPConfig")};
    _pilotTrainingConfig = {Load<InventPilotTraining>("TrainingConfig")};
    _boostConfig = {Load<InventBooster>("BoosterConfig")};
    _supplyShopConfig = {Load<InventoryItemSupplyShop>("ItemSupplyShopConfig")};
    _endlessConfig = {Load<InventEndlessReward>("EndlessRewardConfig")};
    _droneUpdateConfig = {Load<InventoryDroneUpdate>("DroneUpdate")};
    _droneEvolveConfig = {Load<IventoryDroneEvolve>("DroneEvolve")};
    // Same row type as the campaign table, but its levels count from 1 on their own.
    _levelConfigHardMode = {Load<InventoryLevel>("LevelConfigHardMode")};
}
