/*
 * Mails the typed text to the support address, and keeps the send button disabled while the text
 * field is empty.
 */
#include "online/ui_send_form_google.h"

#include "core/api_utils.h"
#include "core/app_settings.h"

void UISendFormGoogle::Created() {
    btnSend->SetInteractable(false);
    txtContent->changed = [this](const std::string& text) { btnSend->SetInteractable(!text.empty()); };
}

void UISendFormGoogle::SendReport() { APIUtils::SendMail(AppSettings::Instance().supportMail, txtContent->Value()); }

COMPONENT(UISendFormGoogle)
