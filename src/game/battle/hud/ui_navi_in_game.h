#pragma once

#include "game/data/save/save_records.h"
#include "game/screens/results/popup_defeat.h"
#include "game/screens/results/popup_die_count_down.h"
#include "game/screens/results/popup_menu_in_game.h"
#include "game/screens/results/popup_victory.h"
#include "game/session/quests/quest_in_game.h"
#include "game/session/ui_player_infor.h"
#include "game/ui/back_handler.h"

// The battle's pause menu, popups and gun power bar. Also holds the ship, mode and level chosen in the menus.
class UINaviInGame : public Component, public BackHandler {
public:
    static UINaviInGame* Instance() { return instance; }

    bool isLevelPassed() const;          // in an earlier battle
    std::string CountHoarders() const;   // "(1/2)": killed / total

    void ShowPopupMenu();
    void HidePopupMenu();   // restores the ship's moveAble
    void ShowPopupWarning();
    void HideWarning();
    void ShowPopupQuestInGame();

    // Called when the ship dies, with the fraction of the level completed. Offers a revive if one is left.
    void ShowPopupDieCownDown(float percent);
    void ShowPopupLose();
    void ShowPopupVictory(bool status1, bool status2, bool status3, const std::vector<int>& goldReward);
    void ShowPopupEndTestShip() {}
    void ShowPopupCustomOffer();
    void ResetUI();

    // Call once per battle, on leaving it. `result` is "win", "lose" or "exit"; `exit` says whether the player goes to
    // the "levelmap" or another battle.
    void ReportLevelEnd(const std::string& result, int stars, const std::string& exit) const;

    // The power bar.
    void SetPowerBarCount();                // one cell per power level of the ship
    void SetNumPowerActivated(int power);   // lights `power` cells
    void InCreaseNumPowerActived();         // lights one more
    void SetOverloaded(bool value);         // changes the lit cells' sprite
    Vec2 NextPowerUpPosition() const;       // world position of the next cell

    std::optional<ShipInfo> mShip;   // the selected ship
    MODE_PLAY mode = MODE_PLAY::CAMPAIGN;
    int curLevel = 1;
    static constexpr int maxRevives = 3;
    int reviveCount = maxRevives;   // left in this battle

    void OnCreate() override;
    void Start() override { Reset(); }
    bool OnBack() override;
    void OnFocusChange(bool focused) override;

private:
    void Reset();
    bool IsAnyPopupOpen() const;
    Coroutine ShowPopupRevive();
    Coroutine ShowEffPowerUp(size_t cell);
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
    bool couldMove = true;   // the ship's moveAble before the pause

    Node* bar_power = nullptr;    // its children are the cells
    Node* aniUpPower = nullptr;   // flash over a newly lit cell
    SpriteName powerActivePicture, powerInActivePicture, powerOverloadPicture;
    int numPowerActivated = 0;
    bool isOverloaded = false;
    CoroutineHandle powerFlash;

    METHODS(ShowPopupMenu, HidePopupMenu, HideWarning, ShowPopupCustomOffer)
    PROPERTIES(Component, popupMenu, popupDieCountDown, popupLose, popupVictory, popupWarning, popupQuestInGame,
               buttonOffer, bar_power, aniUpPower, powerActivePicture, powerInActivePicture, powerOverloadPicture)
};
