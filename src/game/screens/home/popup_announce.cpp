#include "game/screens/home/popup_announce.h"

#include "game/core/event_dispatcher.h"
#include "game/core/localization_manager.h"
#include "game/core/out_game_sound.h"
#include "game/services/online/fb_manager.h"
#include "game/ui/create_toast_message.h"
#include "game/ui/screen_preview.h"

namespace {

void Click() {
    if (OutGameSound* sound = OutGameSound::Instance()) sound->PlaySoundClickButton();
}

}   // namespace

void PopupAnnounce::Close_OnClick() {
    Close();
    Click();
}

bool PopupAnnounce::OnBack() {
    Close_OnClick();
    return true;
}

void PopupConfirmSaveFb::BindButton() {
    FaceBookLogin_OnClick();
    Click();
}

void PopupConfirmSaveFb::CloseButton() {
    Close();
    Click();
}

// Also closes if the login fails.
void PopupConfirmSaveFb::FaceBookLogin_OnClick() {
    FBManager::Instance().Login([](bool success) {
        if (success) {
            std::string message =
                Localization::LocalizationManager::Instance().Translate("Account successfully bound!");
            CreateToastMessage::Instance().ShowMessage(message, 3);
            PostEvent(EventID::LOGIN_FB_SUCCESS);
        }
        Close();
    });
}

bool PopupConfirmSaveFb::OnBack() {
    CloseButton();
    return true;
}

COMPONENT(PopupAnnounce)
COMPONENT(PopupConfirmSaveFb)

SCREEN_PREVIEW(.name = "news", .open = PreviewPopup<PopupAnnounce>)
SCREEN_PREVIEW(.name = "link_account", .open = PreviewPopup<PopupConfirmSaveFb>)
