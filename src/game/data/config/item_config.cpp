#include "game/data/config/item_config.h"

namespace {

const std::string noSprite;

std::map<ITEM_NAME, ItemOutGame> ByName(const std::vector<ItemOutGame>& items) {
    std::map<ITEM_NAME, ItemOutGame> byName;
    for (const ItemOutGame& item : items) byName.emplace(item.itemName, item);
    return byName;
}

}   // namespace

std::vector<ItemOutGame> InventoryItem::GetListItemInOderType() const {
    std::vector<ItemOutGame> all;
    for (const auto* items :
         {&listItemShipPiece, &listUniveralPeice, &listItemTraining, &listItemOther, &listDronePart}) {
        all.insert(all.end(), items->begin(), items->end());
    }
    return all;
}

std::pair<int, int> InventoryItem::GetRangeItemTypeShipPeice() const {
    return {0, static_cast<int>(listItemShipPiece.size()) - 1};
}

std::pair<int, int> InventoryItem::GetRangeItemTypeTraining() const {
    int first = static_cast<int>(listItemShipPiece.size());
    return {first, first + static_cast<int>(listItemTraining.size()) - 1};
}

ItemConfig::ItemConfig(InventoryItem loaded)
    : asset(std::move(loaded)),
      dicItemPieceShip(ByName(asset.listItemShipPiece)),
      dicItemSkill(ByName(asset.listItemTraining)),
      dicItemOther(ByName(asset.listItemOther)),
      dicItemDronePart(ByName(asset.listDronePart)) {}

const ItemOutGame* ItemConfig::GetConfig(ITEM_NAME item) const {
    for (const auto* items : {&dicItemPieceShip, &dicItemSkill, &dicItemOther, &dicItemDronePart}) {
        auto found = items->find(item);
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
