#pragma once

#include "platform/audio/audio_clip.h"
#include "platform/scene/component.h"

// The panel that tells of a newer version when the game starts. Players can update or go on.
class UpdateVersionController : public Component {
public:
    void Show(std::function<void()> closeAction);
    void CloseButton();
    void UpdateButton();   // the panel stays

private:
    std::function<void()> closeAction;
    AudioClip buttonClickSound = "button_click";
    CALLED(CloseButton, UpdateButton)
    AUTHORED(Component, buttonClickSound)
};
