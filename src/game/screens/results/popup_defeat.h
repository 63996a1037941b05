#pragma once

#include "game/screens/results/result_popup.h"
#include "platform/graphics/sprite.h"
#include "platform/ui/button.h"
#include "platform/ui/tooltip.h"

// A level is lost: how far the player got, and what helps the next time.
class PopupDefeat : public ResultPopup {
public:
    float curPercent = 1;   // of the level, 0 to 1; set before it opens

    void ShowPopupDefeat();
    Routine ShowPercentTimer();

    void Upgrade_OnClick();
    void TellUpgradeUnlock();   // instead, while that isn't open
    void MainMenu_OnClick() { LeaveToMenu(); }
    void Retry_Onclick();
    void BoosterOnClick();
    void Bonus_OnClick();

protected:
    Result GetResult() const override { return {"lose", 0}; }

private:
    void ShowRoad(float share);
    void CheckShowBooster();
    void GiveBooster();

    bool isWatchedAds = false;   // or being watched
    bool hasBonus = false;

    Text* lb_percent_killer = nullptr;
    Sprite* m_progress = nullptr;   // the road, with the ship at its end
    Node* ship = nullptr;
    Button *btnUpgrade = nullptr, *btnBooster = nullptr;
    Node* upgradeLock = nullptr;
    Text* boosterText = nullptr;
    Node* adsIcon = nullptr;
    Node* popupReceivedBooster = nullptr;
    Sprite *boosterSlot = nullptr, *boosterFill = nullptr;
    Tooltip* toolTip = nullptr;

    CALLED(Upgrade_OnClick, TellUpgradeUnlock, MainMenu_OnClick, Retry_Onclick, BoosterOnClick, Bonus_OnClick)
    AUTHORED(ResultPopup, lb_percent_killer, m_progress, ship, btnUpgrade, btnBooster, upgradeLock, boosterText,
             adsIcon, popupReceivedBooster, boosterSlot, boosterFill, toolTip)
};
