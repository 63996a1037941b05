#include "game/screens/start/update_version_controller.h"

#include "game/core/sound_manager.h"
#include "game/services/device/api_utils.h"
#include "platform/scene/node.h"

void UpdateVersionController::Show(std::function<void()> action) {
    closeAction = std::move(action);
    GetNode()->SetActive(true);
}

void UpdateVersionController::CloseButton() {
    SoundManager::Instance().PlaySound(buttonClickSound, 1, 1);
    GetNode()->SetActive(false);
    if (closeAction) std::exchange(closeAction, {})();
}

void UpdateVersionController::UpdateButton() {
    SoundManager::Instance().PlaySound(buttonClickSound, 1, 1);
    APIUtils::RateApp();
}
COMPONENT(UpdateVersionController)
