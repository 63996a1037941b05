/*
 * Turns placeholder items into real ones with the gameplay random generator. Boosters come from
 * the booster list, ship pieces from a fixed range of the rare or epic loot list.
 */
#include "game/session/random_reward.h"

#include "game/data/config/ui_config.h"
#include "platform/base/random.h"

namespace {

constexpr int firstShipPiece = 1, lastShipPiece = 4;   // indices in the rare and epic loot lists

ITEM_NAME DrawShipPiece(const std::vector<UIReward>& loot) {
    // Int leaves out its upper bound, hence the + 1. Five or more entries give indices 1 to 4,
    // three entries give 1 to 2.
    int end = std::min(lastShipPiece + 1, static_cast<int>(loot.size()));
    // With fewer than two entries there is no index to draw.
    if (end <= firstShipPiece) return ITEM_NAME::VALIANT_PIECES;
    return loot[static_cast<size_t>(Random::gameplay.Int(firstShipPiece, end))].itemReward;
}

}   // namespace

ITEM_NAME ItemOf(BOOSTER_TYPE type) {
    return type == BOOSTER_TYPE::SHIELD     ? ITEM_NAME::SHIELD_BOOST
           : type == BOOSTER_TYPE::OVERLOAD ? ITEM_NAME::OVERLOAD_BOOST
                                            : ITEM_NAME::DAMAGE_BOOST;
}

ITEM_NAME DrawReward(ITEM_NAME item) {
    const UIConfig& config = UIConfig::Instance();
    switch (item) {
        case ITEM_NAME::RANDOM_BOOSTER:
            return ItemOf(Random::gameplay.Pick(config.GetBoostConfig().GetListBooster()).type);
        case ITEM_NAME::RANDOM_RARE_SHIP: return DrawShipPiece(config.GetLootBoxConfig().GetLootBoxRare());
        case ITEM_NAME::RANDOM_EPIC_SHIP: return DrawShipPiece(config.GetLootBoxConfig().GetLootBoxEpic());
        default: return item;
    }
}
