/*
 * Opens a toast over the canvas and fills in its text, time and look. CreateToastMessage
 * translates the text and opens the prefab, replacing a toast that is still up; the controller on
 * the prefab's root then sets the content and answers the back key.
 */
#include "game/ui/create_toast_message.h"

#include "game/core/localization_manager.h"
#include "game/services/upcalls.h"
#include "game/ui/back_handler.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/ui/toast.h"

namespace {

class ToastMessageController : public Toast, public BackHandler {
public:
    void ShowMessage(const std::string& message, float dTime, ToastKind kind) {
        content->text = message;
        duration = dTime;
        // A warning keeps the pictures that the prefab comes with.
        if (kind == ToastKind::Warning) return;
        plate->SetPicture("Menu/Parts/toast_mint");
        icon->SetPicture(kind == ToastKind::Success ? "Menu/Icons/check" : "Menu/Icons/info");
    }

    bool OnBack() override { return Dismiss(); }

private:
    Text* content = nullptr;
    Sprite *plate = nullptr, *icon = nullptr;
    PROPERTIES(Toast, content, plate, icon)
};
COMPONENT(ToastMessageController)

}   // namespace

void CreateToastMessage::ShowMessage(const std::string& message, float dTime, ToastKind kind) {
    std::string translated = Translate(message);
    Open<ToastMessageController>("UI/ToastMessage/ToastMessage")->ShowMessage(translated, dTime, kind);
}

void CreateToastMessage::Close() {
    if (m_Transf) m_Transf->Get<Toast>()->Dismiss();
}

BIND_UPCALL(showToast, [](const std::string& message, float seconds) {
    // Without a canvas there is nothing to hold the toast, so the request is dropped.
    if (Scene::Find("UICanvas")) CreateToastMessage::Instance().ShowMessage(message, seconds);
})
