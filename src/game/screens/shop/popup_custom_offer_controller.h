#pragma once

#include "game/screens/shop/pack_card.h"
#include "game/ui/dismissible_popup.h"

// A limited-time offer, which comes up at the start of a session, after a defeat or on returning from a battle.
class PopupCustomOfferController : public DismissiblePopup<PopupCustomOfferController> {
public:
    // Does nothing if there is no offer for that screen.
    static void ShowPopupCustomOffer(ScreenOffer screen);

    void ShowPopupConfirmBuyPack();

    void Update() override;

private:
    PackCard* card = nullptr;
    METHODS(ShowPopupConfirmBuyPack)
    PROPERTIES(DismissiblePopup, card)
};
