#pragma once

#include "game/battle/projectiles/bullet.h"

// A bullet fired by a drone.
class DroneBullet : public Bullet {
    PROPERTIES(Bullet)
};
