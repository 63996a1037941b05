#pragma once

#include "game/data/config/shop_config.h"
#include "game/screens/rewards/reward_cell.h"
#include "game/screens/shop/price_label.h"
#include "game/ui/dismissible_popup.h"

// Confirms the purchase of a booster before a level.
class PopupConfirmBought : public DismissiblePopup<PopupConfirmBought> {
public:
    static void Open(const BoosterConfig& booster, std::function<void()> buy);

    void Buy_OnClick();

private:
    std::function<void()> callBack_Buy;

    Text *txt_name_item = nullptr, *txt_desc_item = nullptr;
    RewardCell* cell = nullptr;
    PriceLabel* price = nullptr;
    METHODS(Buy_OnClick)
    PROPERTIES(DismissiblePopup, txt_name_item, txt_desc_item, cell, price)
};
