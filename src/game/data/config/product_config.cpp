/*
 * Looks up products by list position or store id, with an empty or null result when nothing
 * matches.
 */
#include "game/data/config/product_config.h"

#include <ranges>

#include "game/data/config/rows.h"

std::string IAPConfig::GetKeyProduct(int index) const {
    const ProductConfig* product = RowAt(asset.listIAP, index);
    return product ? product->nameProduct : "";
}

const ProductConfig* IAPConfig::GetProductConfig(std::string_view productId) const {
    // Walking backwards makes the last of several rows with the same id win, for GetListRewardItem
    // too.
    for (const ProductConfig& product : std::views::reverse(asset.listIAP)) {
        if (product.nameProduct == productId) return &product;
    }
    return nullptr;
}

std::vector<UIReward> IAPConfig::GetListRewardItem(std::string_view productId) const {
    const ProductConfig* product = GetProductConfig(productId);
    return product ? product->listReward : std::vector<UIReward>{};
}
