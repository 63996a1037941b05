#pragma once

#include "game/data/save/save_records.h"
#include "game/screens/results/popup_defeat.h"
#include "game/screens/results/popup_die_count_down.h"
#include "game/screens/results/popup_menu_in_game.h"
#include "game/screens/results/popup_victory.h"
#include "game/session/quests/quest_in_game.h"
#include "game/session/ui_player_infor.h"
#include "game/ui/answers_back.h"

// What lies over a battle: pause, popups, and the bar of the guns' power. It also knows what the menus have chosen.
class UINaviInGame : public Component, public AnswersBack {
public:
    static UINaviInGame* Instance() { return instance; }

    bool isLevelPassed() const;          // in an earlier battle
    std::string CountHoarders() const;   // "(1/2)": destroyed, of all

    void ShowPopupMenu();
    void HidePopupMenu();   // the ship can move again if it could before
    void ShowPopupWarning();
    void HideWarning();
    void ShowPopupQuestInGame();

    // The ship is lost; so much of the level was done. Offers a revive, if one is left.
    void ShowPopupDieCownDown(float percent);
    void ShowPopupLose();
    void ShowPopupVictory(bool status1, bool status2, bool status3, const std::vector<int>& goldReward);
    void ShowPopupEndTestShip() {}
    void ShowPopupCustomOffer();
    void ResetUI();

    // Once for each battle, as it is left: "win", "lose" or "exit", and whether for the "levelmap" or another battle.
    void ReportLevelEnd(const std::string& result, int stars, const std::string& exit) const;

    // The power bar.
    void SetPowerBarCount();                // as many cells as the ship can have levels
    void SetNumPowerActivated(int power);   // lights so many
    void InCreaseNumPowerActived();         // lights one more
    void SetOverloaded(bool value);         // all that are lit change their look
    Vec2 NextPowerUpPosition() const;       // of the next cell, in the world

    std::optional<ShipInfo> mShip;   // the selected ship
    MODE_PLAY mode = MODE_PLAY::CAMPAIGN;
    int curLevel = 1;
    static constexpr int mostRevives = 3;
    int reviveCount = mostRevives;   // left in this battle

    void Created() override;
    void Started() override { Reset(); }
    bool Back() override;
    void FocusChanged(bool focused) override;

private:
    void Reset();
    bool IsAnyPopupOpen() const;
    Routine ShowPopupRevive();
    Routine ShowEffPowerUp(size_t cell);
    void ShowPower();
    Node* Cell(size_t index) const { return bar_power->Child(index); }

    static inline Ref<UINaviInGame> instance;

    PopupMenuInGame* popupMenu = nullptr;
    PopupDieCountDown* popupDieCountDown = nullptr;
    PopupDefeat* popupLose = nullptr;
    PopupVictory* popupVictory = nullptr;
    Node* popupWarning = nullptr;
    QuestInGame* popupQuestInGame = nullptr;
    Node* buttonOffer = nullptr;
    bool couldMove = true;   // the ship, before the pause

    Node* bar_power = nullptr;    // its children are the cells
    Node* aniUpPower = nullptr;   // flashes over one that lights
    std::string powerActivePicture, powerInActivePicture, powerOverloadPicture;
    int numPowerActivated = 0;
    bool isOverloaded = false;
    Running powerFlash;

    CALLED(ShowPopupMenu, HidePopupMenu, HideWarning, ShowPopupCustomOffer)
    AUTHORED(Component, popupMenu, popupDieCountDown, popupLose, popupVictory, popupWarning, popupQuestInGame,
             buttonOffer, bar_power, aniUpPower, powerActivePicture, powerInActivePicture, powerOverloadPicture)
};
