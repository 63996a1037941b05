/*
 * Links the support panel's buttons and the back action to the code that opens and closes the
 * panel. CreateCustomerSupport holds the panel, so each way of closing goes through its
 * CloseBoard. The contact button closes the panel before it opens the form.
 */
#include "game/screens/settings/customer_support_controller.h"

#include "game/core/app_settings.h"
#include "game/core/out_game_sound.h"
#include "game/screens/settings/create_customer_support.h"
#include "game/services/device/api_utils.h"
#include "game/ui/screen_preview.h"

void CustomerSupportController::CloseOnClick() { CreateCustomerSupport::Instance().CloseBoard(); }

void CustomerSupportController::SendEmailOnClick() { APIUtils::SendMail(AppSettings::Instance().supportMail); }

bool CustomerSupportController::OnBack() {
    if (OutGameSound* sound = OutGameSound::Instance()) sound->PlaySoundClickButton();
    CloseOnClick();
    // Reports the back action as handled, whether or not there was a sound to play.
    return true;
}

void ButtonContactUs::OnClickContact() {
    CreateCustomerSupport::Instance().CloseBoard();
    PopupContactUs::OpenPopup();
}

COMPONENT(CustomerSupportController)
COMPONENT(ButtonContactUs)
COMPONENT(PopupContactUs)

static const Node* PreviewSupport() {
    CreateCustomerSupport::Instance().Init();
    // The panel is looked up by name, with the suffix that its instantiated copy carries.
    return Scene::Find("CustomerSupport(Clone)");
}

SCREEN_PREVIEW(.name = "support", .open = PreviewSupport)
SCREEN_PREVIEW(.name = "support_form", .open = PreviewPopup<PopupContactUs>)
