#pragma once

#include "game/data/config/shop_config.h"
#include "game/screens/rewards/reward_cell.h"
#include "game/screens/shop/price_label.h"
#include "game/ui/singleton_layer.h"

// Confirms the purchase of a booster before a level.
class PopupConfirmBought : public SingletonLayer<PopupConfirmBought> {
public:
    static void Open(const BoosterConfig& booster, std::function<void()> buy);

    void Buy_OnClick();
    void Close_OnClick() { Close(); }
    bool OnBack() override;

private:
    std::function<void()> callBack_Buy;

    Text* txt_name_item = nullptr;
    RewardCell* cell = nullptr;
    PriceLabel* price = nullptr;
    METHODS(Buy_OnClick, Close_OnClick)
    PROPERTIES(SingletonLayer, txt_name_item, cell, price)
};
