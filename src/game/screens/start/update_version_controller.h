#pragma once

#include "platform/scene/component.h"

// Start-up panel that announces a newer version. The player can update or continue.
class UpdateVersionController : public Component {
public:
    void Show(std::function<void()> closeAction);
    void CloseButton();
    void UpdateButton();   // leaves the panel open

private:
    std::function<void()> closeAction;
    METHODS(CloseButton, UpdateButton)
    PROPERTIES(Component)
};
