#pragma once

#include "data/save_records.h"
#include "hangar/ui_player_infor.h"

// What lies over a battle: pause, popups, and the bar of the guns' power. It also knows what the menus have chosen.
class UINaviInGame : public Component {
public:
    static UINaviInGame* Instance() { return instance; }

    bool isLevelPassed() const;   // in an earlier battle

    void ShowPopupWarning() {}
    void HideWarning() {}
    void ShowPopupMenu() {}
    void ShowPopupQuestInGame() {}
    void ShowPopupVictory(bool /*status1*/, bool /*status2*/, bool /*status3*/,
                          const std::vector<int>& /*goldReward*/) {}
    // The ship is lost; so much of the level was done. Offers a revive, if one is left.
    void ShowPopupDieCownDown(float /*percent*/) {}
    void ShowPopupEndTestShip() {}
    void ResetUI() {}

    void SetPowerBarCount() {}                              // as many cells as the ship can have levels
    void SetNumPowerActivated(int /*power*/) {}             // lights so many
    void InCreaseNumPowerActived() {}                       // lights one more
    Vec2 NextPowerUpPosition() { return {-2.3f, -4.5f}; }   // of the next cell, in the world

    std::optional<ShipInfo> mShip;   // the selected ship
    MODE_PLAY mode = MODE_PLAY::CAMPAIGN;
    int curLevel = 1;
    int reviveCount = 3;   // left in this battle

    void Created() override;

private:
    static inline Ref<UINaviInGame> instance;
    AUTHORED(Component)
};
