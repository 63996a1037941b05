#pragma once

#include "game/core/references.h"
#include "platform/scene/node.h"

// A ship or boss projectile that is not a Bullet: what it hits doesn't remove it; it decides when it ends.
class Flare : public Component {
public:
    virtual void Setup(float damage) { this->damage = damage; }
    // Spawns the explosion and returns the flare to the pool.
    virtual void FlareExplode();

    void OnCreate() override;

    Collider* boxCollider = nullptr;
    Sprite* spr = nullptr;
    float damage = 0;
    Vec2 direction;
    EffectName flareExplodeName = "BulletExplode";

    PROPERTIES(Component, flareExplodeName)
};
