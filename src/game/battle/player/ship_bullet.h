#pragma once

#include "game/battle/projectiles/bullet.h"

// A bullet fired by the player's ship.
class ShipBullet : public Bullet {
public:
    // Draws it larger the more its damage has been multiplied. The collider stays as it is.
    void ShowStrength(float multiplier);

private:
    void OnSpawn() override { ShowStrength(1); }

    Optional<Node*> look;
    PROPERTIES(Bullet, look)
};
