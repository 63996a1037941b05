#pragma once

#include "game/ui/dismissible_popup.h"
#include "platform/ui/fading_group.h"
#include "platform/ui/scroll_view.h"

// The credits. They scroll by themselves, pause while the player drags them, and start again after the end.
class CreditsController : public DismissiblePopup<CreditsController> {
public:
    void Update() override;

private:
    Coroutine StartAgain();

    ScrollView* view = nullptr;
    FadingGroup* fader = nullptr;
    float restTime = 0;   // s since the last drag or since reaching an end
    PROPERTIES(DismissiblePopup, view, fader)
};
