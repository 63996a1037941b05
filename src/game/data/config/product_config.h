#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/data/names.h"
#include "game/data/reward.h"
#include "platform/io/record.h"

enum class ProductType { Consumable, NonConsumable, Subscription };

// A product sold for real money.
struct ProductConfig {
    std::string nameProduct;   // the store's id
    ProductType type = ProductType::Consumable;
    float price = 0;   // dollars
    std::vector<UIReward> listReward;
    ITEM_NAME rewardPerDay = ITEM_NAME::NONE_ITEM;
    float sumRewardPerDay = 0;
    int sumDayExceed = 0;   // validity in days; 0: no expiry to check, negative: never expires

    // Filled in by the store at run time.
    std::string priceString;   // in the player's currency
    bool availableToPurchase = true;

    RECORD(nameProduct, type, price, listReward, rewardPerDay, sumRewardPerDay, sumDayExceed)
};

struct InventoryIAP {
    std::vector<ProductConfig> listIAP;

    RECORD(listIAP)
};

class IAPConfig {
public:
    // The store writes its prices into these rows.
    std::vector<ProductConfig>& GetListProduct() { return asset.listIAP; }
    // Returns an empty string if the index is out of range.
    std::string GetKeyProduct(int index) const;
    // Returns the last row with this id, or null.
    const ProductConfig* GetProductConfig(std::string_view productId) const;
    std::vector<UIReward> GetListRewardItem(std::string_view productId) const;

    InventoryIAP asset;
};
