#pragma once

#include "game/ui/singleton_layer.h"
#include "platform/ui/fading_group.h"
#include "platform/ui/scroll_view.h"

// The credits. They scroll by themselves, pause while the player drags them, and start again after the end.
class CreditsController : public SingletonLayer<CreditsController> {
public:
    void CloseButton() { Close(); }

    void Update() override;
    bool OnBack() override;

private:
    Coroutine StartAgain();

    ScrollView* view = nullptr;
    FadingGroup* fader = nullptr;
    float restTime = 0;   // s since the last drag or since reaching an end
    METHODS(CloseButton)
    PROPERTIES(SingletonLayer, view, fader)
};
