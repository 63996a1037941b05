#pragma once

#include "game/battle/hud/objective.h"
#include "game/screens/results/gold_offer.h"
#include "game/screens/results/result_popup.h"
#include "platform/animation/animator.h"
#include "platform/ui/button.h"

// The victory popup: the stars drop in, followed by the objectives, the rewards and the buttons.
class PopupVictory : public ResultPopup {
public:
    // The statuses are the star conditions: level cleared, every wave in time, every hoarder destroyed. `goldReward`
    // holds the collected gold and, on the first win, the level's reward. All of it is granted immediately.
    void ShowPopupVictory(bool status1, bool status2, bool status3, const std::vector<int>& goldReward);

    void BackMenu_OnClick() { LeaveToMenu(); }
    void NextLevel_Onclick();
    void Retry_OnClick();

    Coroutine StartShowContentVictory(int stars);
    Coroutine SetDelayShowStar(float timeDelay, int star);
    Coroutine SetDelayShowStatus(float delayTime);
    Coroutine ShowPopupRating();

protected:
    Result GetResult() const override;

private:
    void HideContent();
    void StoreDataVictory();
    void GetRewardCrystalAndPiece(int stars);
    void UpdateQuests();
    void CheckAbleNextLevel();
    void DropStar(Node* star);

    std::array<bool, 3> status{};
    int rewardGoldDrop = 0, rewardGold = 0, rewardGem = 0;
    int storedStars = 0;   // the saved star count of this level
    bool isHard = false;

    Animator* animatorSummury = nullptr;
    Node* labelVictory = nullptr;   // the title with the stars above it
    Node* baseStar = nullptr;
    std::vector<Node*> g_star;
    Node* light = nullptr;   // the glow behind the stars
    Layout* frame = nullptr;
    Text* levelCleared = nullptr;
    std::vector<Objective*> g_status;
    Node* g_reward = nullptr;
    RewardList* listViewReward = nullptr;
    Node* g_buttons = nullptr;
    GoldOffer* btnDoubleGold = nullptr;
    Button* btnNext = nullptr;
    Button* nextLock = nullptr;    // shown if the next level needs more stars
    std::vector<Node*> waysOn;     // the buttons, except after the last level
    Node* campaignEnd = nullptr;   // replaces them then
    Text* leftToWin = nullptr;

    METHODS(BackMenu_OnClick, NextLevel_Onclick, Retry_OnClick)
    PROPERTIES(ResultPopup, animatorSummury, labelVictory, light, baseStar, g_star, frame, levelCleared, g_status,
               g_reward, listViewReward, g_buttons, btnDoubleGold, btnNext, nextLock, waysOn, campaignEnd, leftToWin)
};
