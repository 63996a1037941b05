#include "game/screens/results/battle_popups.h"

#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/core/in_game_sound.h"
#include "game/data/static.h"
#include "game/screens/shop/popup_custom_offer_controller.h"
#include "game/services/monetization/ads_manager.h"
#include "game/ui/fader_scene.h"
#include "platform/graphics/window.h"

COMPONENT(BattlePopups)

void BattlePopups::Reset() {
    for (Component* popup : std::initializer_list<Component*>{popupMenu, popupDieCountDown, popupLose, popupVictory}) {
        popup->GetNode()->SetActive(false);
    }
    buttonOffer->SetActive(false);
    UINaviInGame::Reset();
    popupDieCountDown->Init();
}

// Pause

void BattlePopups::ShowPopupMenu() {
    if (popupMenu->IsOpen()) return;
    GameController* battle = GameController::Instance();
    Window::KeepAwake(false);
    popupMenu->Open();
    battle->pausing = true;
    couldMove = std::exchange(battle->playerShip->moveAble, false);
    if (InGameSound* sound = InGameSound::Instance()) sound->ButtonClick();
}

void BattlePopups::HidePopupMenu() {
    GameController* battle = GameController::Instance();
    Window::KeepAwake(true);
    popupMenu->Close();
    battle->pausing = false;
    battle->playerShip->moveAble = couldMove;
    if (InGameSound* sound = InGameSound::Instance()) sound->ButtonClick();
}

bool BattlePopups::OnBack() {
    if (popupVictory->GetNode()->IsActive()) popupVictory->BackMenu_OnClick();
    else if (popupLose->GetNode()->IsActive()) popupLose->MainMenu_OnClick();
    else if (popupDieCountDown->IsOpen()) popupDieCountDown->Surrender_OnClick();
    else if (popupMenu->IsOpen()) popupMenu->Resume_OnClick();
    else ShowPopupMenu();
    return true;
}

bool BattlePopups::IsAnyPopupOpen() const {
    return popupVictory->GetNode()->IsActive() || popupLose->GetNode()->IsActive() || popupDieCountDown->IsOpen() ||
           popupMenu->IsOpen();
}

void BattlePopups::OnFocusChange(bool focused) {
    const GameController* battle = GameController::Instance();
    if (focused || Static::flags.isTest || AdsManager::ShowingAds() || IsAnyPopupOpen() || !battle ||
        battle->gameOver || FaderScene::Instance().isFadeIn) {
        return;
    }
    ShowPopupMenu();
}

// Victory and defeat

void BattlePopups::ShowPopupDieCownDown(float percent) {
    Window::KeepAwake(false);
    popupLose->curPercent = percent;
    StartCoroutine(ShowPopupRevive());
}

Coroutine BattlePopups::ShowPopupRevive() {
    co_await NextFrame();
    if (reviveCount < 1) ShowPopupLose();
    else popupDieCountDown->ShowPopupDieCountDown(true, false);
}

void BattlePopups::ShowPopupLose() {
    popupLose->ShowPopupDefeat();
    buttonOffer->SetActive(!PopupCustomOfferController::GetListItemCanOffer(ScreenOffer::DEFEAT).empty());
}

void BattlePopups::ShowPopupVictory(bool status1, bool status2, bool status3, const std::vector<int>& goldReward) {
    popupVictory->ShowPopupVictory(status1, status2, status3, goldReward);
}

void BattlePopups::ShowPopupCustomOffer() {
    PopupCustomOfferController::ShowPopupCustomOffer(ScreenOffer::DEFEAT);
    buttonOffer->SetActive(false);
}
