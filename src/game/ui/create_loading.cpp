#include "game/ui/create_loading.h"

#include "game/ui/create_toast_message.h"
#include "platform/ui/popup_transition.h"

COMPONENT(LoadingInGameController)

LoadingInGameController* CreateLoading::Open() {
    if (m_Transf) m_Transf->Destroy();
    m_Transf = Instantiate("UI/Loading/Loading", Scene::Find("UICanvas"));
    return m_Transf->Get<LoadingInGameController>();
}

void CreateLoading::InitTimeOut(float seconds) { Open()->SetTimeOut(seconds); }

void CreateLoading::Close() {
    if (!m_Transf) return;
    m_Transf->Get<PopupTransition>()->Remove();
    m_Transf = nullptr;
}

void LoadingInGameController::Update() {
    if (countTime <= 0) return;
    countTime -= Time::RealDelta();
    if (countTime > 0) return;
    CreateLoading::Instance().Close();
    CreateToastMessage::Instance().ShowMessage("Cannot connect to server. Please try again later!", 3);
}
