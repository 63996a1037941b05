#include "game/screens/social/ui_send_form_google.h"

#include "game/core/app_settings.h"
#include "game/services/device/api_utils.h"

void UISendFormGoogle::OnCreate() {
    btnSend->SetInteractable(false);
    txtContent->onChange = [this](const std::string& text) { btnSend->SetInteractable(!text.empty()); };
}

void UISendFormGoogle::SendReport() { APIUtils::SendMail(AppSettings::Instance().supportMail, txtContent->Value()); }

COMPONENT(UISendFormGoogle)
