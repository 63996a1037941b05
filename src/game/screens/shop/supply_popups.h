#pragma once

#include "game/screens/shop/supply_card.h"
#include "game/ui/dismissible_popup.h"
#include "platform/ui/button.h"

// Confirms the purchase of a supply shop slot, for gold, crystals or a video.
class PopupConfirmSupplyItem : public DismissiblePopup<PopupConfirmSupplyItem> {
public:
    static void Open(int slotIndex);

    void ConfirmItemSupply();

private:
    int index = 0;
    SupplyShop::Slot shown;   // the stock may change while the popup is open

    SupplyView* view = nullptr;
    Text *description = nullptr, *held = nullptr, *buyLabel = nullptr;
    METHODS(ConfirmItemSupply)
    PROPERTIES(DismissiblePopup, view, description, held, buyLabel)
};

// Offers new stock for crystals or for a video.
class PopupConfirmResetSupplyShop : public DismissiblePopup<PopupConfirmResetSupplyShop> {
public:
    void ResetSupplyShopByCrystal();
    void ResetSupplyShopByAds();

    void OnEnable() override { Update(); }
    void Update() override;

private:
    Text* message = nullptr;
    PriceLabel* price = nullptr;
    Button* videoButton = nullptr;
    METHODS(ResetSupplyShopByCrystal, ResetSupplyShopByAds)
    PROPERTIES(DismissiblePopup, message, price, videoButton)
};
