#pragma once

#include "platform/graphics/particles.h"

// Where a shot leaves a boss: it flashes and kicks its barrel back. Its node's particles are the flash.
class Muzzle : public Component {
public:
    // Returns the muzzle's world position.
    Vec2 Flash();

    void OnCreate() override;

private:
    Optional<Node*> barrel;   // no clip may move it during the fight
    Vec2 recoil{0, 0.12f};    // units, in the space of the barrel's parent
    Vec2 restPosition;
    Tween recovery;
    PROPERTIES(Component, barrel, recoil)
};
