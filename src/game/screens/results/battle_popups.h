/*
 * Declares the battle's implementation of the UINaviInGame popup calls, together with the back key
 * and focus handling. The battle asks for a popup through the overrides, and the private helpers
 * keep the pause state right around them. The popups are held as plain pointers, and the pause
 * menu is the one that may be absent.
 */
#pragma once

#include "game/battle/hud/ui_navi_in_game.h"
#include "game/screens/results/popup_defeat.h"
#include "game/screens/results/popup_die_count_down.h"
#include "game/screens/results/popup_end_test_ship.h"
#include "game/screens/results/popup_game_over_endless.h"
#include "game/screens/results/popup_menu_in_game.h"
#include "game/screens/results/popup_victory.h"
#include "game/ui/back_handler.h"

// Opens the pause, revive, defeat and victory popups for the battle, and routes the back key to them.
class BattlePopups : public UINaviInGame, public BackHandler {
public:
    void ShowPopupMenu() override;
    void HidePopupMenu() override;
    void ShowPopupDieCownDown(float percent) override;
    void ShowPopupLose() override;
    void ShowPopupLoseEndless(int wave, const std::vector<int>& goldReward) override;
    void ShowPopupVictory(bool status1, bool status2, bool status3, const std::vector<int>& goldReward) override;
    // Opens nothing: it goes straight to Quit.
    void ShowPopupEndTestShip() override { popupEndTestShip->Quit(); }
    void ShowPopupCustomOffer();

    bool OnBack() override;
    void OnFocusChange(bool focused) override;

private:
    void Reset() override;
    // Reads the menu and not the battle's pausing flag. Without a menu the answer is false.
    bool IsPaused() const { return popupMenu && popupMenu->IsOpen(); }
    void Unpause();
    void ShowDefeatOffer();
    // A coroutine, because the choice between countdown and defeat is made one frame later.
    Coroutine ShowPopupRevive();

    // Where it is not set, ShowPopupMenu does nothing.
    Optional<PopupMenuInGame*> popupMenu;
    PopupDieCountDown* popupDieCountDown = nullptr;
    PopupDefeat* popupLose = nullptr;
    PopupGameOverEndless* popupGameOverEndless = nullptr;
    PopupVictory* popupVictory = nullptr;
    PopupEndTestShip* popupEndTestShip = nullptr;
    // Hidden by Reset and shown only by ShowDefeatOffer.
    Node* buttonOffer = nullptr;

    METHODS(ShowPopupMenu, HidePopupMenu, ShowPopupCustomOffer)
    PROPERTIES(UINaviInGame, popupMenu, popupDieCountDown, popupLose, popupGameOverEndless, popupVictory,
               popupEndTestShip, buttonOffer)
};
