#pragma once

#include "game/screens/rewards/reward_cell.h"
#include "game/screens/shop/price_label.h"
#include "game/session/shop/supply_shop.h"

// A supply shop slot's goods, discount and price: on its card and in the purchase popup.
class SupplyView : public Component {
public:
    void Show(const SupplyShop::Slot& slot);
    RewardCell& Cell() const { return *cell; }
    PriceLabel& Price() const { return *price; }

private:
    RewardCell* cell = nullptr;
    Text* discount = nullptr;   // its parent is the tag
    PriceLabel* price = nullptr;
    PROPERTIES(Component, cell, discount, price)
};

// One of the supply shop's nine cards. A tap buys, a long press explains.
class SupplyCard : public Component {
public:
    void Show(int slotIndex);
    void TurnOver(float delay);   // for new stock
    void ItemSupplyOnClick();

    void Start() override;

private:
    int index = 0;

    SupplyView* view = nullptr;
    Sprite* background = nullptr;
    Visual* goods = nullptr;
    Node *priceTag = nullptr, *videoMark = nullptr;
    Text* status = nullptr;
    METHODS(ItemSupplyOnClick)
    PROPERTIES(Component, view, background, goods, priceTag, videoMark, status)
};
