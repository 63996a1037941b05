#pragma once

#include "platform/scene/tween.h"

namespace engine {

// A short message that slides down from the header and disappears after a while.
class Toast : public Component {
public:
    float stays = 2.5f;       // s of real time
    bool destroyed = false;   // otherwise the node is deactivated

    void Enabled() override { Start(Show()); }

private:
    Routine Show();
    AUTHORED(Component, stays, destroyed)
};

}   // namespace engine
