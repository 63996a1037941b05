#pragma once

#include <string>
#include <vector>

#include "game/data/names.h"
#include "game/data/reward.h"
#include "platform/io/record.h"

// Config for loot boxes, the supply shop, the daily gift, buffs and boosters.

struct InventoryLootBox {
    // Chance, in percent, that a ship's own box gives that ship's piece.
    float percentFocusRare = 0;
    float percentFocusEpic = 0;
    // The supply shop takes ship pieces from indices 1 to 4 of the rare and epic lists, and drone parts from 5 on.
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
    // Returns the background of the item's first entry (common, rare, then epic), or an empty string.
    const std::string& GetBGReward(ITEM_NAME item) const;

    InventoryLootBox asset;
};

struct BuffItem {
    ITEM_NAME itemName = ITEM_NAME::GOLD_BOOST;
    std::string name, desc;   // localization keys
    float leftHour = 0;       // duration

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
    std::string name;   // localization key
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
    std::string strDay;   // localization key; takes the day number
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

// A supply shop offer. The shop's slots hold copies.
struct ItemSupplyProperties {
    ITEM_NAME itemName = ITEM_NAME::NONE_ITEM;
    int Cost = 0;
    ItemSupplyTypeCurrency TypeCurrency = ItemSupplyTypeCurrency::Gold;
    bool IsActive = true;   // not sold yet
    int CostDiscount = 0;   // subtracted from Cost
    int timeBuff = 0;
    int sumItem = 0;   // quantity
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
    // Mutable: restocking writes the chosen ship pieces and drone parts into these offers.
    std::vector<ItemSupplyShopConfig>& GetItemSupplyShopConfig() { return asset.listItemSupplyShop; }

    InventoryItemSupplyShop asset;
};
