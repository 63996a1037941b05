#pragma once

#include "platform/scene/node.h"

// Explosions here and there around its node, faster and faster: something large falls apart.
class Barrage : public Component {
public:
    float duration = 2;   // s

    void Enabled() override { Start(Explode()); }

private:
    Routine Explode();

    std::string effectName = "BossExplode_Object";
    Vec2 area{3, 3};
    float firstPause = 0.35f, lastPause = 0.07f;   // s, between two
    AUTHORED(Component, duration, effectName, area, firstPause, lastPause)
};
