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
    std::string spriteBgItem;   // background sprite

    RECORD(itemName, spriteItem, spriteBgItem)
};

struct InventoryItem {
    std::vector<ItemOutGame> listItemShipPiece;
    std::vector<ItemOutGame> listUniveralPeice;
    std::vector<ItemOutGame> listItemTraining;
    std::vector<ItemOutGame> listItemOther;
    std::vector<ItemOutGame> listDronePart;

    // All lists, concatenated.
    std::vector<ItemOutGame> GetListItemInOderType() const;
    // First and last index in that order.
    std::pair<int, int> GetRangeItemTypeShipPeice() const;
    // Only correct while there are no universal pieces, which would come before the cards.
    std::pair<int, int> GetRangeItemTypeTraining() const;

    RECORD(listItemShipPiece, listUniveralPeice, listItemTraining, listItemOther, listDronePart)
};

// The item catalogue. For an item in several lists the first match wins: ship pieces, training cards, others, drone
// parts.
class ItemConfig {
public:
    ItemConfig() = default;
    explicit ItemConfig(InventoryItem asset);

    // In the player's language. Only goods of the supply shop have a name; for others this returns an empty string.
    static std::string GetName(ITEM_NAME item);

    // For an unknown item these return null or an empty sprite path.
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
