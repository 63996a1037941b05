#pragma once

#include "game/core/singleton.h"
#include "game/data/save/save_records.h"
#include "game/session/quests/quest_in_game.h"
#include "game/session/ui_player_infor.h"

// The battle's warnings and gun power bar, and the interface to its popups, which BattlePopups implements. Also holds the
// ship, mode and level chosen in the menus.
class UINaviInGame : public SceneSingleton<UINaviInGame> {
public:
    bool isLevelPassed() const;          // in an earlier battle
    std::string CountHoarders() const;   // "(1/2)": killed / total

    virtual void ShowPopupMenu() = 0;
    virtual void HidePopupMenu() = 0;
    void ShowPopupWarning();
    void HideWarning();
    void ShowPopupQuestInGame();

    // Called when the ship dies, with the fraction of the level completed. Offers a revive if one is left.
    virtual void ShowPopupDieCownDown(float percent) = 0;
    virtual void ShowPopupLose() = 0;
    virtual void ShowPopupLoseEndless(int wave, const std::vector<int>& goldReward) = 0;
    virtual void ShowPopupVictory(bool status1, bool status2, bool status3, const std::vector<int>& goldReward) = 0;
    virtual void ShowPopupEndTestShip() = 0;
    void ResetUI();

    // Logs the level's end and its summary, on leaving the battle. `result` is "win", "lose" or "exit"; `exit` says
    // whether the player goes to the "levelmap" or another battle.
    void ReportLevelEnd(const std::string& result, int stars, const std::string& exit, bool summaryFirst = false) const;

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

protected:
    virtual void Reset();

private:
    Coroutine ShowEffPowerUp(size_t cell);
    void ShowPower();
    Node* Cell(size_t index) const { return bar_power->Child(index); }

    Node* popupWarning = nullptr;
    QuestInGame* popupQuestInGame = nullptr;

    Node* bar_power = nullptr;    // its children are the cells
    Node* aniUpPower = nullptr;   // flash over a newly lit cell
    SpriteName powerActivePicture, powerInActivePicture, powerOverloadPicture;
    int numPowerActivated = 0;
    bool isOverloaded = false;
    CoroutineHandle powerFlash;

    METHODS(HideWarning)
    PROPERTIES(SceneSingleton, popupWarning, popupQuestInGame, bar_power, aniUpPower, powerActivePicture,
               powerInActivePicture, powerOverloadPicture)
};
