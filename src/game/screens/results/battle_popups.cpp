/*
 * Opens the battle's popups and keeps the pause state and the screen's wake lock in step with
 * them. Pausing goes through ShowPopupMenu, whether by button, back key or loss of focus. The
 * revive, defeat and victory popups call Unpause first, so none of them opens over the pause menu
 * or leaves the battle's pausing flag set. A defeat also decides whether the offer button appears.
 */
#include "game/screens/results/battle_popups.h"

#include "game/battle/modes/game_controller.h"
#include "game/core/in_game_sound.h"
#include "game/data/static.h"
#include "game/screens/shop/popup_custom_offer_controller.h"
#include "game/services/monetization/ads_manager.h"
#include "game/session/shop/offers.h"
#include "game/ui/fader_scene.h"
#include "platform/graphics/window.h"

COMPONENT(BattlePopups)

void BattlePopups::Reset() {
    for (Component* popup : std::initializer_list<Component*>{popupMenu, popupDieCountDown, popupLose,
                                                              popupGameOverEndless, popupVictory}) {
        // Only the popup's node is switched off here, so no closing step of the popup runs.
        if (popup) popup->GetNode()->SetActive(false);
    }
    buttonOffer->SetActive(false);
    UINaviInGame::Reset();
    popupDieCountDown->Init();
}

// Pause

void BattlePopups::ShowPopupMenu() {
    GameController* battle = GameController::Instance();
    // The tests make repeated calls harmless: a menu that is already open stays as it is, with no
    // second click sound.
    if (!popupMenu || IsPaused() || !battle->CanPause()) return;
    Window::KeepAwake(false);
    popupMenu->Open();
    battle->pausing = true;
    if (InGameSound* sound = InGameSound::Instance()) sound->ButtonClick();
}

void BattlePopups::HidePopupMenu() {
    // Has to be asked before Unpause, which closes the menu.
    if (!IsPaused()) return;
    Unpause();
    Window::KeepAwake(true);
    if (InGameSound* sound = InGameSound::Instance()) sound->ButtonClick();
}

// Also called by the other popups: a wait that ran out in the frame of the pause still completes.
void BattlePopups::Unpause() {
    if (IsPaused()) popupMenu->Close();
    // Cleared even if the menu was not open.
    GameController::Instance()->pausing = false;
}

bool BattlePopups::OnBack() {
    // Results come first, then the revive countdown, then the pause menu, so the key acts on the
    // popup that matters most. With none of them showing, it pauses the battle.
    if (popupVictory->GetNode()->IsActive()) popupVictory->BackMenu_OnClick();
    else if (popupLose->GetNode()->IsActive()) popupLose->MainMenu_OnClick();
    else if (popupGameOverEndless->GetNode()->IsActive()) popupGameOverEndless->MainMenu_OnClick();
    else if (popupDieCountDown->IsOpen()) popupDieCountDown->Surrender_OnClick();
    else if (IsPaused()) popupMenu->Resume_OnClick();
    else ShowPopupMenu();
    // The key counts as handled even when the battle refuses to pause.
    return true;
}

void BattlePopups::OnFocusChange(bool focused) {
    const GameController* battle = GameController::Instance();
    // An ad takes the focus too and must not pause the battle. The null test has to stand before
    // gameOver().
    if (focused || Static::flags.isTest || AdsManager::ShowingAds() || !battle || battle->gameOver() ||
        FaderScene::Instance().isFadeIn) {
        return;
    }
    ShowPopupMenu();
}

// Victory and defeat

void BattlePopups::ShowPopupDieCownDown(float percent) {
    Unpause();
    Window::KeepAwake(false);
    // Stored now, because the defeat popup may follow without another call that brings the
    // percentage.
    popupLose->curPercent = percent;
    StartCoroutine(ShowPopupRevive());
}

Coroutine BattlePopups::ShowPopupRevive() {
    co_await NextFrame();
    // With no revive left the battle is lost one frame after the call, and no countdown is shown.
    if (reviveCount < 1) GameController::Instance()->LoseBattle(false);
    else popupDieCountDown->ShowPopupDieCountDown(true, false);
}

void BattlePopups::ShowPopupLose() {
    Unpause();
    popupLose->ShowPopupDefeat();
    ShowDefeatOffer();
}

void BattlePopups::ShowPopupLoseEndless(int wave, const std::vector<int>& goldReward) {
    Unpause();
    popupGameOverEndless->SetWavePass(wave);
    popupGameOverEndless->ShowPopupGameOver(goldReward);
    ShowDefeatOffer();
}

void BattlePopups::ShowDefeatOffer() {
    // Sets the button both ways, so one left from an earlier defeat disappears when there is
    // nothing to offer.
    buttonOffer->SetActive(!Offers::GetListItemCanOffer(ScreenOffer::DEFEAT).empty());
}

void BattlePopups::ShowPopupVictory(bool status1, bool status2, bool status3, const std::vector<int>& goldReward) {
    Unpause();
    popupVictory->ShowPopupVictory(status1, status2, status3, goldReward);
}

void BattlePopups::ShowPopupCustomOffer() {
    PopupCustomOfferController::ShowPopupCustomOffer(ScreenOffer::DEFEAT);
    // The button stays hidden until another defeat finds an offer.
    buttonOffer->SetActive(false);
}
