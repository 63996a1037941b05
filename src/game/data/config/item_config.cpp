/*
 * Holds the inventory lists and answers lookups by item. The constructor takes over the loaded
 * lists and builds a map from each, except for the universal pieces, which only the concatenated
 * list returns. GetConfig searches the maps, and the sprite getters build on it. Names don't
 * depend on the loaded data: GetName searches a fixed table and translates the key it finds.
 */
#include "game/data/config/item_config.h"

#include "game/core/localization_manager.h"

namespace {

struct ItemText {
    ITEM_NAME item;
    const char* key;
    const char* craft = "";   // whose pieces these are
};
// Pieces and parts share one key per kind, and the craft is passed as the value for "{0}".
constexpr ItemText names[] = {
    {ITEM_NAME::DAMAGE_BOOST, "txt_booster_name_gun"},
    {ITEM_NAME::SHIELD_BOOST, "txt_booster_name_shield"},
    {ITEM_NAME::OVERLOAD_BOOST, "txt_booster_name_overload"},
    {ITEM_NAME::GOLD_SMALL_AMOUNT, "Gold"},
    {ITEM_NAME::TRAINING_CARD, "item_training_card"},
    {ITEM_NAME::FREE_REVIVE, "item_free_revive"},
    {ITEM_NAME::SUPPLY_BOX, "txt_classic_box"},
    {ITEM_NAME::VALIANT_PIECES, "item_ship_pieces", "VALIANT"},
    {ITEM_NAME::SPITFIRE_PIECES, "item_ship_pieces", "SPITFIRE"},
    {ITEM_NAME::REDTAIL_PIECES, "item_ship_pieces", "REDTAIL"},
    {ITEM_NAME::FIZARD_PIECES, "item_ship_pieces", "FIZARD"},
    {ITEM_NAME::PROXIMO_PIECES, "item_ship_pieces", "PROXIMO"},
    {ITEM_NAME::TEMPEST_PIECES, "item_ship_pieces", "TEMPEST"},
    {ITEM_NAME::CORVUS_PIECES, "item_ship_pieces", "CORVUS"},
    {ITEM_NAME::CRYO_PIECES, "item_ship_pieces", "CRYO"},
    {ITEM_NAME::FALCON_PART, "item_drone_parts", "Falcon"},
    {ITEM_NAME::GROSBEAK_PART, "item_drone_parts", "Grosbeak"},
    {ITEM_NAME::KESTREL_PART, "item_drone_parts", "Kestrel"},
    {ITEM_NAME::NIGHTHAWK_PART, "item_drone_parts", "Nighthawk"},
    {ITEM_NAME::HORNET_PART, "item_drone_parts", "Hornet"},
};

// The sprite getters return references, so their empty result must be an object that outlives the
// call.
const std::string noSprite;

std::map<ITEM_NAME, ItemOutGame> ByName(const std::vector<ItemOutGame>& items) {
    std::map<ITEM_NAME, ItemOutGame> byName;
    // For a duplicate item, emplace keeps the first entry and ignores the later ones.
    for (const ItemOutGame& item : items) byName.emplace(item.itemName, item);
    return byName;
}

}   // namespace

std::vector<ItemOutGame> InventoryItem::GetListItemInOderType() const {
    std::vector<ItemOutGame> all;
    // The range functions compute indexes into this order, so a change here must be matched there.
    for (const auto* items :
         {&listItemShipPiece, &listUniveralPeice, &listItemTraining, &listItemOther, &listDronePart}) {
        all.insert(all.end(), items->begin(), items->end());
    }
    return all;
}

std::pair<int, int> InventoryItem::GetRangeItemTypeShipPeice() const {
    // The last index is inclusive: 8 pieces give {0, 7}, and an empty list gives {0, -1}.
    return {0, static_cast<int>(listItemShipPiece.size()) - 1};
}

std::pair<int, int> InventoryItem::GetRangeItemTypeTraining() const {
    // The cards start right after the ship pieces: 8 pieces and 3 cards give {8, 10}.
    int first = static_cast<int>(listItemShipPiece.size());
    return {first, first + static_cast<int>(listItemTraining.size()) - 1};
}

// The maps are built from `asset`, since `loaded` has been moved from by then. This relies on
// `asset` being declared before them, as members are initialized in order of declaration.
ItemConfig::ItemConfig(InventoryItem loaded)
    : asset(std::move(loaded)),
      dicItemPieceShip(ByName(asset.listItemShipPiece)),
      dicItemSkill(ByName(asset.listItemTraining)),
      dicItemOther(ByName(asset.listItemOther)),
      dicItemDronePart(ByName(asset.listDronePart)) {}

std::string ItemConfig::GetName(ITEM_NAME item) {
    const auto* found = std::ranges::find(names, item, &ItemText::item);
    return found == std::end(names) ? "" : FormatText(Translate(found->key), {found->craft});
}

const ItemOutGame* ItemConfig::GetConfig(ITEM_NAME item) const {
    for (const auto* items : {&dicItemPieceShip, &dicItemSkill, &dicItemOther, &dicItemDronePart}) {
        auto found = items->find(item);
        // The pointer leads into a map of this object, so it must not be used after the ItemConfig
        // is destroyed or replaced.
        if (found != items->end()) return &found->second;
    }
    return nullptr;
}

const std::string& ItemConfig::GetSpriteItemWithName(ITEM_NAME item) const {
    const ItemOutGame* found = GetConfig(item);
    return found ? found->spriteItem : noSprite;
}

const std::string& ItemConfig::GetSpriteBgItem(ITEM_NAME item) const {
    const ItemOutGame* found = GetConfig(item);
    return found ? found->spriteBgItem : noSprite;
}

int ItemConfig::GetSumItem() const {
    return static_cast<int>(asset.listItemOther.size() + asset.listItemTraining.size() +
                            asset.listItemShipPiece.size());
}
