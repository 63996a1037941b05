#pragma once

#include "game/pvp/online_player_data_ui.h"
#include "platform/ui/button.h"

// A duel's result: who won, what it brought or cost, and the ways on. Runs in real time over the frozen battle.
class PopupPvPReSult : public Component {
public:
    // With the ship lost, only this player's card is shown.
    void Show(bool hasWon, bool isShipLost);

    // One place has all these buttons.
    enum class Offer { Rematch, Waiting, Accept, NewOpponent };
    void ShowOffer(Offer value);

    void OnClickOffer();
    void MainMenu_OnClick() { Leave(true); }
    void ClickHomeMenu() { Leave(false); }

    void Update() override;

private:
    void Leave(bool toDuelTab);

    Offer offer = Offer::NewOpponent;
    double opponentChangedAt = 0;   // real time of the last change between this opponent and a new one
    bool isLeaving = false;

    Node *victory = nullptr, *defeat = nullptr, *rays = nullptr;
    OnlinePlayerDataUI *winPlayerDataView = nullptr, *losePlayerDataView = nullptr;
    // The offers, in the order of Offer. Each shows the fee in "Lines/Fee".
    std::vector<Node*> offerButtons;
    Text *waitingText = nullptr, *acceptText = nullptr;
    METHODS(OnClickOffer, MainMenu_OnClick, ClickHomeMenu)
    PROPERTIES(Component, victory, defeat, rays, winPlayerDataView, losePlayerDataView, offerButtons, waitingText,
               acceptText)
};
