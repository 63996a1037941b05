#pragma once

#include "game/screens/shop/pack_card.h"
#include "game/ui/singleton_layer.h"

// A limited-time offer, which comes up at the start of a session, after a defeat or on returning from a battle.
class PopupCustomOfferController : public SingletonLayer<PopupCustomOfferController> {
public:
    // Does nothing if there is no offer for that screen.
    static void ShowPopupCustomOffer(ScreenOffer screen);

    void ShowPopupConfirmBuyPack();
    void HideAll() { Close(); }

    void Update() override;
    bool OnBack() override;

private:
    PackCard* card = nullptr;
    METHODS(ShowPopupConfirmBuyPack, HideAll)
    PROPERTIES(SingletonLayer, card)
};
