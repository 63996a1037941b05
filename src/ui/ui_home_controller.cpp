/*
 * Runs the home screen. Each time it is enabled it shows the selected ship, sets the current mode
 * to HOME and looks again at the lock on endless. Its buttons hand over to the navigator or open
 * popups: an open mode is entered through SwitchToPlay, while one that is locked or still to come
 * gets a tooltip at its own button.
 */
#include "ui/ui_home_controller.h"

#include "core/create_customer_support.h"
#include "core/out_game_sound.h"
#include "core/ui_localization.h"
#include "ui/check_live_time.h"
#include "ui/popup_announce.h"
#include "ui/quit_popup.h"
#include "ui/ui_navigator_controller.h"

namespace {

// By ship id; the last two are drawn by their pieces still.
constexpr const char* shipNames[] = {"Valiant", "Spitfire", "RedTail", "Fizard",
                                     "Proximo", "Tempest",  "Corvus",  "Cryo"};

}   // namespace

void UIHomeController::Started() {
    if (OutGameSound* sound = OutGameSound::Instance()) sound->PlaySoundTrackHome();
}

void UIHomeController::Enabled() {
    // An id beyond the table falls back to the last name: 9 becomes min(9, 7) = 7, "Cryo". A
    // negative id turns into a huge number in the cast and ends there too.
    size_t ship = static_cast<size_t>(GameData::Instance()->dataKeeper()->CurrentSelectedShipId());
    img_cur_ship->SetPicture("Ships/" + std::string(shipNames[std::min(ship, std::size(shipNames) - 1)]) +
                             "/portrait-4");
    UIPlayerInfor::Instance()->curModePlay = MODE_PLAY::HOME;
    // Asked on every return to the screen, so the lock disappears once a battle has brought the
    // player far enough.
    CheckCanSwitchEndless();
}

void UIHomeController::CheckCanSwitchEndless() {
    img_lock_endless->SetActive(!CheckLiveTime::IsUnlockProgression(UNLOCK_PROGRESS::UNLOCK_ENDLESS));
}

void UIHomeController::OnClickUIHome() { UINavigatorController::Instance().SwitchToPlay(MODE_PLAY::CAMPAIGN); }

void UIHomeController::Endless_OnClick() {
    UINavigatorController& navigator = UINavigatorController::Instance();
    // The lock is only a picture and doesn't stop the press, so progress is asked for again here.
    if (CheckLiveTime::IsUnlockProgression(UNLOCK_PROGRESS::UNLOCK_ENDLESS)) navigator.SwitchToPlay(MODE_PLAY::ENDLESS);
    else
        navigator.ShowToolTip(*btnEndless,
                              UINavigatorController::GetToolTipContentProgression(UNLOCK_PROGRESS::UNLOCK_ENDLESS));
}

void UIHomeController::OnClickPvP() {
    // The answer is the same at any progress.
    UINavigatorController::Instance().ShowToolTip(*btnPvP, UILocalization::GetLocalizedValue("lb_comming_soon"));
}

void UIHomeController::OnClickSetting() { UINavigatorController::Instance().Setting_OnClick(); }

bool UIHomeController::Back() {
    // Going back from the first screen asks before leaving, rather than closing the game at once.
    if (QuitPopup* quit = QuitPopup::GetInstance()) quit->Show(LAYER_TYPE::POPUP);
    return true;
}

void UIHomeController::OnClickAnnounce() {
    if (PopupAnnounce* news = PopupAnnounce::GetInstance()) news->Show(LAYER_TYPE::POPUP);
}

void UIHomeController::OnClickSupport() { CreateCustomerSupport::Instance().Init(); }

COMPONENT(UIHomeController)
