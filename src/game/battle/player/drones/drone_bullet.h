#pragma once

#include "game/battle/projectiles/bullet.h"

// The shots of drones.
class DroneBullet : public Bullet {
    AUTHORED(Bullet)
};
