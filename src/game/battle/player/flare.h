#pragma once

#include "platform/scene/node.h"

// Special shots of ships and bosses that are no bullets: what they touch leaves them alone, they end by their own rule.
class Flare : public Component {
public:
    virtual void Setup(float damage) { this->damage = damage; }
    // Ends it with its explosion.
    virtual void FlareExplode();

    void Created() override;

    Collider* boxCollider = nullptr;
    Sprite* spr = nullptr;
    float damage = 0;
    Vec2 direction;
    std::string flareExplodeName = "BulletExplode";

    AUTHORED(Component, flareExplodeName)
};
