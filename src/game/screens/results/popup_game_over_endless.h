#pragma once

#include "game/screens/results/gold_offer.h"
#include "game/screens/results/result_popup.h"
#include "platform/ui/layout.h"

// Ends an endless run: the wave reached, a new record, and the gold and milestone rewards.
class PopupGameOverEndless : public ResultPopup {
public:
    void SetWavePass(int wave);   // also stores a new record
    // Grants everything at once, so that leaving during the reveal loses nothing.
    void ShowPopupGameOver(const std::vector<int>& goldRewards);

    void Upgrade_OnClick();
    void MainMenu_OnClick();
    void Retry_Onclick();

private:
    void GetRewardWavePassed();
    Coroutine StartShowContent(bool hasGold);
    // `prepare` runs only for the first button pressed.
    void LeaveRun(SCREEN_NAME screen, void (InGameSound::*sound)(), void (*prepare)());

    int curWavePass = 0;
    bool isHasNewRecord = false;

    Text *lb_wave = nullptr, *lb_best_wave = nullptr;
    Layout* frame = nullptr;
    Node* objNewRecord = nullptr;
    RewardList* listViewReward = nullptr;
    Node* g_button = nullptr;
    GoldOffer* btnDoubleGold = nullptr;

    METHODS(Upgrade_OnClick, MainMenu_OnClick, Retry_Onclick)
    PROPERTIES(ResultPopup, lb_wave, lb_best_wave, frame, objNewRecord, listViewReward, g_button, btnDoubleGold)
};
