#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "game/data/names.h"
#include "platform/io/record.h"

// How an item looks outside of battle.
struct ItemOutGame {
    ITEM_NAME itemName = ITEM_NAME::VALIANT_PIECES;
    std::string spriteItem;
    std::string spriteBgItem;   // behind it

    RECORD(itemName, spriteItem, spriteBgItem)
};

struct InventoryItem {
    std::vector<ItemOutGame> listItemShipPiece;
    std::vector<ItemOutGame> listUniveralPeice;
    std::vector<ItemOutGame> listItemTraining;
    std::vector<ItemOutGame> listItemOther;
    std::vector<ItemOutGame> listDronePart;

    // All of them, list after list.
    std::vector<ItemOutGame> GetListItemInOderType() const;
    // The first and the last place in that order.
    std::pair<int, int> GetRangeItemTypeShipPeice() const;
    // Right while there are no universal pieces, which would stand before the cards.
    std::pair<int, int> GetRangeItemTypeTraining() const;

    RECORD(listItemShipPiece, listUniveralPeice, listItemTraining, listItemOther, listDronePart)
};

// The catalogue of items. An item that stands in several lists looks as in the first: ship pieces, training cards,
// others, drone parts.
class ItemConfig {
public:
    ItemConfig() = default;
    explicit ItemConfig(InventoryItem asset);

    // None for an item without an entry; its pictures are then empty.
    const ItemOutGame* GetConfig(ITEM_NAME item) const;
    const std::string& GetSpriteItemWithName(ITEM_NAME item) const;
    const std::string& GetSpriteBgItem(ITEM_NAME item) const;

    const std::vector<ItemOutGame>& GetListSpriteShipPieces() const { return asset.listItemShipPiece; }
    const std::vector<ItemOutGame>& GetListSpriteTrainning() const { return asset.listItemTraining; }
    const std::vector<ItemOutGame>& GetListSpriteOther() const { return asset.listItemOther; }
    std::vector<ItemOutGame> GetListSpriteInOrderType() const { return asset.GetListItemInOderType(); }
    std::pair<int, int> GetRangeItemPeiceShip() const { return asset.GetRangeItemTypeShipPeice(); }
    std::pair<int, int> GetRangeItemTrainingPilot() const { return asset.GetRangeItemTypeTraining(); }
    int GetSumItem() const;   // without drone parts and universal pieces
    const std::map<ITEM_NAME, ItemOutGame>& GetListItemPieceShip() const { return dicItemPieceShip; }

private:
    InventoryItem asset;
    std::map<ITEM_NAME, ItemOutGame> dicItemPieceShip, dicItemSkill, dicItemOther, dicItemDronePart;
};
