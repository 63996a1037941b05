#include "game/data/reward.h"

#include "game/data/config/ui_config.h"
#include "platform/base/random.h"

UIReward::UIReward(ITEM_NAME item, float amount) : itemReward(item), sumReward(amount) {
    if (item != ITEM_NAME::PIECE) return;
    const UpgradeConfig& ships = UIConfig::Instance().GetUpgradeConfig();
    const UpgradeShip* ship = ships.GetShipConfig(Random::gameplay.Int(0, ships.GetSumShip()));
    if (ship) itemReward = ship->itemNamePieceForUpgrade;
}
