#pragma once

#include "game/screens/shop/supply_card.h"
#include "game/ui/singleton_layer.h"
#include "platform/ui/button.h"

// Confirms the purchase of a supply shop slot, for gold, crystals or a video.
class PopupConfirmSupplyItem : public SingletonLayer<PopupConfirmSupplyItem> {
public:
    static void Open(int slotIndex);

    void ConfirmItemSupply();
    void Dismiss() { Close(); }
    bool OnBack() override;

private:
    int index = 0;
    SupplyShop::Slot shown;   // the stock may change while the popup is open

    SupplyView* view = nullptr;
    Text *description = nullptr, *held = nullptr, *buyLabel = nullptr;
    METHODS(ConfirmItemSupply, Dismiss)
    PROPERTIES(SingletonLayer, view, description, held, buyLabel)
};

// Offers new stock for crystals or for a video.
class PopupConfirmResetSupplyShop : public SingletonLayer<PopupConfirmResetSupplyShop> {
public:
    void ResetSupplyShopByCrystal();
    void ResetSupplyShopByAds();
    void Dismiss() { Close(); }

    void OnEnable() override { Update(); }
    void Update() override;
    bool OnBack() override;

private:
    Text* message = nullptr;
    PriceLabel* price = nullptr;
    Button* videoButton = nullptr;
    METHODS(ResetSupplyShopByCrystal, ResetSupplyShopByAds, Dismiss)
    PROPERTIES(SingletonLayer, message, price, videoButton)
};
