#pragma once

#include "platform/scene/component.h"

// The two ways out of a test flight. Only the first call counts.
class PopupEndTestShip : public Component {
public:
    void Quit();   // to the hangar
    void Replay();

private:
    void OnEnable() override { buttonClicked = false; }

    bool buttonClicked = false;
    METHODS(Quit, Replay)
    PROPERTIES(Component)
};
