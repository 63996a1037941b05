/*
 * Sends the player's message to the support address from the settings. SendReport picks the way,
 * and ISend posts the text and waits for the answer behind a waiting box. The text is cleared only
 * after a success, so a failed message can be sent again.
 */
#include "game/core/app_settings.h"
#include "game/core/ui_localization.h"
#include "game/screens/settings/customer_support_controller.h"
#include "game/screens/social/mail_box.h"
#include "game/services/device/api_utils.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/online_service.h"
#include "game/ui/confirm_box.h"
#include "game/ui/create_toast_message.h"
#include "game/ui/waiting_box.h"
#include "platform/net/web.h"
#include "platform/ui/input_field.h"

constexpr float timeout = 15, toastTime = 3;   // s

// The support message form, with the button of the mail box. Without a server, a message goes to the device's mail
// program.
class UISendFormGoogle : public Component {
public:
    // Only an address that begins with "service:" depends on the game's server; any other is
    // posted to even when the service is local. A second tap while a message is on its way does
    // nothing.
    void SendReport() {
        const std::string &text = txtContent->Value(), &url = AppSettings::Instance().supportForm;
        if (text.empty()) CreateToastMessage::Instance().ShowMessage("txt_support_empty", toastTime);
        else if (url.starts_with("service:") && OnlineService::IsLocal())
            APIUtils::SendMail(AppSettings::Instance().supportMail, text);
        else if (!sending.IsRunning()) sending = StartCoroutine(ISend(url, text));
    }

    void ShowMail() { uiGetMailGoogle->ShowUI(); }

    // Takes the box away if the form is hidden in the middle of sending.
    void OnDisable() override {
        if (waiting) waiting->HideWaiting();
    }

private:
    // Takes the strings by value, since the references in SendReport end before the request does.
    Coroutine ISend(std::string url, std::string text) {
        waiting = WaitingBox::Setup();
        waiting->ShowWaiting();
        WebRequest request = Web::Post(url, {{idField, MyPlayFabManager::AccountId()}, {textField, text}}, timeout);
        co_await request;
        // Empties the member first, so a later OnDisable can't hide a waiting box that someone
        // else has opened.
        if (WaitingBox* box = std::exchange(waiting, nullptr)) box->HideWaiting();
        if (!request.Response().succeeded) {
            LogDebug("Support form: " + request.Response().text);
            co_return CreateToastMessage::Instance().ShowMessage("txt_message_not_sent", toastTime);
        }
        txtContent->Set("");
        // The contact popup closes when the player confirms, not before.
        ConfirmBox::Setup()->AddMessageOK(UILocalization::GetLocalizedValue("tit_success"),
                                          UILocalization::GetLocalizedValue("tit_thanks"), PopupContactUs::Close);
    }

    std::string idField = "account", textField = "message";   // the names of the form's fields
    InputField* txtContent = nullptr;
    UIGetMailGoogle* uiGetMailGoogle = nullptr;

    CoroutineHandle sending;
    Ref<WaitingBox> waiting;
    METHODS(SendReport, ShowMail)
    PROPERTIES(Component, idField, textField, txtContent, uiGetMailGoogle)
};
COMPONENT(UISendFormGoogle)
