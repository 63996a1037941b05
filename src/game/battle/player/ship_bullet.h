#pragma once

#include "game/battle/projectiles/bullet.h"

// A bullet fired by the player's ship.
class ShipBullet : public Bullet {
    PROPERTIES(Bullet)
};
