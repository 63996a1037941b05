/*
 * Shows the panel with an action that runs once, when it closes.
 */
#include "game/screens/start/update_version_controller.h"

#include "game/services/device/api_utils.h"
#include "platform/scene/node.h"

void UpdateVersionController::Show(std::function<void()> action) {
    closeAction = std::move(action);
    GetNode()->SetActive(true);
}

void UpdateVersionController::CloseButton() {
    GetNode()->SetActive(false);
    // Emptied before the call, so the action may call Show again.
    if (closeAction) std::exchange(closeAction, {})();
}

void UpdateVersionController::UpdateButton() { APIUtils::RateApp(); }
COMPONENT(UpdateVersionController)
