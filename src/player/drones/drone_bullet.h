#pragma once

#include "enemies/projectiles/bullet.h"

// The shots of drones.
class DroneBullet : public Bullet {
    AUTHORED(Bullet)
};
