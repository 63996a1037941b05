#pragma once

#include "game/core/references.h"
#include "platform/scene/node.h"

// Spawns explosions at random positions around its node, faster and faster, as something large breaks up.
class Barrage : public Component {
public:
    float duration = 2;   // s

    void OnEnable() override { StartCoroutine(Explode()); }

private:
    Coroutine Explode();

    EffectName effectName = "BossExplode_Object";
    Vec2 area{3, 3};
    float firstInterval = 0.35f, lastInterval = 0.07f;   // s between explosions
    PROPERTIES(Component, duration, effectName, area, firstInterval, lastInterval)
};
