#pragma once

#include <string>
#include <vector>

#include "game/data/names.h"
#include "game/data/reward.h"
#include "platform/io/record.h"

// What loot boxes, the supply shop and the daily gift hold, and the buffs and boosters among it.

struct InventoryLootBox {
    // Percent by which a ship's own box draws that ship's piece.
    float percentFocusRare = 0;
    float percentFocusEpic = 0;
    // The supply shop takes the ship pieces from places 1 to 4 of the rare and epic lists, drone parts from 5 on.
    std::vector<UIReward> listCommondReward;
    std::vector<UIReward> listRareReward;
    std::vector<UIReward> listEpic;

    RECORD(percentFocusRare, percentFocusEpic, listCommondReward, listRareReward, listEpic)
};

class LootBoxConfig {
public:
    const std::vector<UIReward>& GetLootBoxCommon() const { return asset.listCommondReward; }
    const std::vector<UIReward>& GetLootBoxRare() const { return asset.listRareReward; }
    const std::vector<UIReward>& GetLootBoxEpic() const { return asset.listEpic; }
    const InventoryLootBox& GetInventoryLootBox() const { return asset; }
    // From the item's first entry, common ones first; empty if there is none.
    const std::string& GetBGReward(ITEM_NAME item) const;

    InventoryLootBox asset;
};

struct BuffItem {
    ITEM_NAME itemName = ITEM_NAME::GOLD_BOOST;
    std::string name, desc;   // keys of texts
    float leftHour = 0;       // how long one lasts

    RECORD(itemName, name, desc, leftHour)
};

struct InventBuff {
    std::vector<BuffItem> listBuffItem;

    RECORD(listBuffItem)
};

class BuffConfig {
public:
    const BuffItem* GetConfig(ITEM_NAME item) const;

    InventBuff asset;
};

struct BoosterConfig {
    BOOSTER_TYPE type = BOOSTER_TYPE::SHIELD;
    std::string name;   // key of a text
    float price = 0;    // gold
    std::string spSlotFill, spSlotEmtry;
    std::string spEmtry, spFill;

    RECORD(type, name, price, spSlotFill, spSlotEmtry, spEmtry, spFill)
};

struct InventBooster {
    std::vector<BoosterConfig> listBooster;

    RECORD(listBooster)
};

class BoostConfig {
public:
    const BoosterConfig* GetBoosterConfig(BOOSTER_TYPE type) const;
    const std::vector<BoosterConfig>& GetListBooster() const { return asset.listBooster; }

    InventBooster asset;
};

struct DailyGiftCFG {
    std::string strDay;   // key of a text with the number of the day
    ITEM_NAME nameReward = ITEM_NAME::GOLD_SMALL_AMOUNT;
    float sumReward = 0;

    RECORD(strDay, nameReward, sumReward)
};

struct InventDailyGift {
    std::vector<DailyGiftCFG> listDailyGiftCfg;

    RECORD(listDailyGiftCfg)
};

class DailyGiftConfig {
public:
    const std::vector<DailyGiftCFG>& GetListDailyGift() const { return asset.listDailyGiftCfg; }
    const DailyGiftCFG* GetGiftConfig(int day) const;   // from 0

    InventDailyGift asset;
};

// An offer of the supply shop; its places hold copies.
struct ItemSupplyProperties {
    ITEM_NAME itemName = ITEM_NAME::NONE_ITEM;
    int Cost = 0;
    ItemSupplyTypeCurrency TypeCurrency = ItemSupplyTypeCurrency::Gold;
    bool IsActive = true;   // not sold yet
    int CostDiscount = 0;   // taken off the cost
    int timeBuff = 0;
    int sumItem = 0;   // how many are given
    ItemSupplyType itemSupplyType = ItemSupplyType::BoostersX5;

    RECORD(itemName, Cost, TypeCurrency, IsActive, CostDiscount, timeBuff, sumItem, itemSupplyType)
};

struct ItemSupplyShopConfig {
    ItemSupplyType type = ItemSupplyType::BoostersX5;
    std::vector<ItemSupplyProperties> listItemSupplyProperties;

    RECORD(type, listItemSupplyProperties)
};

struct InventoryItemSupplyShop {
    std::vector<ItemSupplyShopConfig> listItemSupplyShop;

    RECORD(listItemSupplyShop)
};

class SupplyShopConfig {
public:
    // A new assortment writes into these offers which ship's pieces and which drone's parts they sell.
    std::vector<ItemSupplyShopConfig>& GetItemSupplyShopConfig() { return asset.listItemSupplyShop; }

    InventoryItemSupplyShop asset;
};
