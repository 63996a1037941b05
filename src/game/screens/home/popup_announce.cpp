#include "game/screens/home/popup_announce.h"

#include "game/core/event_dispatcher.h"
#include "game/core/ui_localization.h"
#include "game/services/online/fb_manager.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/online_service.h"
#include "game/session/check_live_time.h"
#include "game/ui/create_toast_message.h"
#include "game/ui/screen_preview.h"
#include "game/ui/tooltips.h"

void PopupAnnounce::Start() {
    constexpr UNLOCK_PROGRESS hardMode = UNLOCK_PROGRESS::UNLOCK_CAMPAIGN_HARD;
    hardModeText->text = CheckLiveTime::IsUnlockProgression(hardMode)
                             ? UILocalization::GetLocalizedValue("txt_tut_unlock_hard_mode")
                             : GetToolTipContentProgression(hardMode);
}

using Obstacle = MyPlayFabManager::Obstacle;

static const char* Question(Obstacle obstacle, bool hasPilot) {
    if (obstacle == Obstacle::OldGame) return "txt_account_old_game";
    if (obstacle == Obstacle::TooManyPlayers) return "txt_account_too_many_players";
    if (hasPilot || obstacle == Obstacle::NoConnection) return "lb_check_internet";
    return OnlineService::IsLocal() ? "txt_link_account_local" : "txt_link_account_ask";
}

void PopupConfirmSaveFb::Update() {
    const bool hasPilot = MyPlayFabManager::IsLoggedOnFacebook();
    const Obstacle obstacle = MyPlayFabManager::LoginObstacle();
    const bool canLink = !hasPilot && obstacle != Obstacle::TooManyPlayers && obstacle != Obstacle::OldGame;
    question->ChangeText(Question(obstacle, hasPilot));
    newDevice->SetActive(!OnlineService::IsLocal());
    link->SetActive(canLink);
    close->SetActive(!canLink);
}

// The pilot account's dialog takes this popup's place.
void PopupConfirmSaveFb::BindButton() {
    Close();
    FBManager::Instance().Login([](bool success) {
        if (!success) return;
        CreateToastMessage::Instance().ShowMessage("Account successfully bound!", 3, ToastKind::Success);
        PostEvent(EventID::LOGIN_FB_SUCCESS);
    });
}

COMPONENT(PopupAnnounce)
COMPONENT(PopupConfirmSaveFb)

SCREEN_PREVIEW(.name = "news", .open = PreviewPopup<PopupAnnounce>)
SCREEN_PREVIEW(.name = "news_early", .levelsWon = 1, .open = PreviewPopup<PopupAnnounce>)
SCREEN_PREVIEW(.name = "link_account", .open = PreviewPopup<PopupConfirmSaveFb>)
