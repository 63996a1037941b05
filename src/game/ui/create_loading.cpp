/*
 * Opens the waiting overlay and counts its timeout down in real time, ending in an error toast if
 * it runs out.
 */
#include "game/ui/create_loading.h"

#include "game/ui/create_toast_message.h"

COMPONENT(LoadingInGameController)

LoadingInGameController* CreateLoading::Open() {
    return PopupCreator::Open<LoadingInGameController>("UI/Loading/Loading");
}

void CreateLoading::InitTimeOut(float seconds) { Open()->SetTimeOut(seconds); }

void LoadingInGameController::Update() {
    if (countTime <= 0) return;
    countTime -= Time::RealDelta();
    // Zero is passed in one frame only; later frames return at the first check, so the toast
    // appears once.
    if (countTime > 0) return;
    CreateLoading::Instance().Close();
    CreateToastMessage::Instance().ShowMessage("Cannot connect to server. Please try again later!", 3);
}
