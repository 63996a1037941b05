#pragma once

#include "game/screens/shop/pack_card.h"
#include "game/ui/dismissible_popup.h"
#include "platform/ui/button.h"

// Shows what a pack holds and buys it. Closes when the pack's offer ends.
class PopupConfirmPack : public DismissiblePopup<PopupConfirmPack> {
public:
    static void Open(const ItemCrystalsPacksData& pack);

    void Buy();

    void Update() override;

private:
    void ShowPack(const ItemCrystalsPacksData& pack);

    PackCard* card = nullptr;   // one of the two below

    PackCard *packCard = nullptr, *crystalCard = nullptr;
    Text* bonus = nullptr;
    Node *dailyGoods = nullptr, *dailyCells = nullptr;
    Button* buyButton = nullptr;
    METHODS(Buy)
    PROPERTIES(DismissiblePopup, packCard, crystalCard, bonus, dailyGoods, dailyCells, buyButton)
};
