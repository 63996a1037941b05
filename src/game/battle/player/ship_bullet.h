#pragma once

#include "game/battle/projectiles/bullet.h"

// The shots of the player's ships.
class ShipBullet : public Bullet {
    AUTHORED(Bullet)
};
