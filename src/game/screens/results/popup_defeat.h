#pragma once

#include "game/screens/results/result_popup.h"
#include "platform/graphics/sprite.h"
#include "platform/ui/button.h"

// The defeat popup: shows how far the player got and offers help for the next attempt.
class PopupDefeat : public ResultPopup {
public:
    float curPercent = 1;   // of the level, 0 to 1; set before it opens

    void ShowPopupDefeat();
    Coroutine ShowPercentTimer();

    void Upgrade_OnClick();
    void MainMenu_OnClick() { LeaveToMenu(); }
    void Retry_Onclick();
    void BoosterOnClick();
    void OfferBonus();   // gold for the collected coins
    void Bonus_OnClick();

private:
    void ShowProgress(float fraction);
    void CheckShowBooster();
    void GiveBooster();

    bool isWatchedAds = false;   // also true while the video plays
    int bonus = 0;               // gold that the button offers

    Text* lb_percent_killer = nullptr;
    Sprite* m_progress = nullptr;   // the progress bar, with the ship at its tip
    Node* ship = nullptr;
    Button *btnBooster = nullptr, *btnBonus = nullptr;
    Node* popupReceivedBooster = nullptr;
    Sprite *boosterSlot = nullptr, *boosterFill = nullptr;

    METHODS(Upgrade_OnClick, MainMenu_OnClick, Retry_Onclick, BoosterOnClick, Bonus_OnClick)
    PROPERTIES(ResultPopup, lb_percent_killer, m_progress, ship, btnBooster, btnBonus, popupReceivedBooster,
               boosterSlot, boosterFill)
};
