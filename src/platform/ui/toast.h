#pragma once

#include "platform/scene/tween.h"

namespace engine {

// A short notice that slides down from the header, stays for a while and goes by itself.
class Toast : public Component {
public:
    float stays = 2.5f;       // s of real time
    bool destroyed = false;   // at the end, instead of being switched off

    void Enabled() override { Start(Show()); }

private:
    Routine Show();
    AUTHORED(Component, stays, destroyed)
};

}   // namespace engine
