#pragma once

#include "enemies/projectiles/bullet.h"

// The shots of the player's ships.
class ShipBullet : public Bullet {
    AUTHORED(Bullet)
};
