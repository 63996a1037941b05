#include "game/ui/create_toast_message.h"

#include "game/services/upcalls.h"
#include "platform/graphics/text.h"
#include "platform/ui/toast.h"

void CreateToastMessage::ShowMessage(const std::string& message, float dTime) {
    Close();
    m_Transf = Instantiate("UI/ToastMessage/ToastMessage", Scene::Find("UICanvas"));
    m_Transf->GetInChildren<Text>()->text = message;
    m_Transf->Get<Toast>()->duration = dTime;
}

void CreateToastMessage::Close() {
    if (m_Transf) m_Transf->Destroy();
    m_Transf = nullptr;
}

BIND_UPCALL(showToast, [](const std::string& message, float seconds) {
    if (Scene::Find("UICanvas")) CreateToastMessage::Instance().ShowMessage(message, seconds);
})
