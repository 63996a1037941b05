#pragma once

#include "platform/scene/node.h"

// Spawns explosions at random positions around its node, faster and faster, as something large breaks up.
class Barrage : public Component {
public:
    float duration = 2;   // s

    void Enabled() override { Start(Explode()); }

private:
    Routine Explode();

    std::string effectName = "BossExplode_Object";
    Vec2 area{3, 3};
    float firstPause = 0.35f, lastPause = 0.07f;   // s between explosions
    AUTHORED(Component, duration, effectName, area, firstPause, lastPause)
};
