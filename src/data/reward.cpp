/*
 * Swaps the generic PIECE item for the upgrade piece of a randomly drawn ship; without a ship
 * config, PIECE stays as it is.
 */
#include "data/reward.h"

#include "data/ui_config.h"
#include "platform/random.h"

UIReward::UIReward(ITEM_NAME item, float amount) : itemReward(item), sumReward(amount) {
    if (item != ITEM_NAME::PIECE) return;
    const UpgradeConfig& ships = UIConfig::Instance().GetUpgradeConfig();
    const UpgradeShip* ship = ships.GetShipConfig(Random::rules.Whole(0, ships.GetSumShip()));
    if (ship) itemReward = ship->itemNamePieceForUpgrade;
}
