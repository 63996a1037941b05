#include "game/screens/settings/customer_support_controller.h"

#include "game/core/app_settings.h"
#include "game/core/out_game_sound.h"
#include "game/screens/settings/create_customer_support.h"
#include "game/services/device/api_utils.h"
#include "game/ui/screen_preview.h"

namespace {

void Click() {
    if (OutGameSound* sound = OutGameSound::Instance()) sound->PlaySoundClickButton();
}

}   // namespace

void CustomerSupportController::CloseOnClick() {
    CreateCustomerSupport::Instance().CloseBoard();
    Click();
}

void CustomerSupportController::SendEmailOnClick() {
    Click();
    APIUtils::SendMail(AppSettings::Instance().supportMail);
}

bool CustomerSupportController::OnBack() {
    CloseOnClick();
    return true;
}

void ButtonContactUs::OnClickContact() {
    CreateCustomerSupport::Instance().CloseBoard();
    if (auto* form = PopupContactUs::GetInstance()) form->Show(LAYER_TYPE::POPUP);
}

void PopupContactUs::Close_OnClick() {
    Close();
    Click();
}

bool PopupContactUs::OnBack() {
    Close_OnClick();
    return true;
}

COMPONENT(CustomerSupportController)
COMPONENT(ButtonContactUs)
COMPONENT(PopupContactUs)

static const Node* PreviewSupport() {
    CreateCustomerSupport::Instance().Init();
    return Scene::Find("CustomerSupport(Clone)");
}

SCREEN_PREVIEW(.name = "support", .open = PreviewSupport)
SCREEN_PREVIEW(.name = "support_form", .open = PreviewPopup<PopupContactUs>)
