#pragma once

#include "enemies/base_enemy.h"

// The guest of a boss wave.
class Boss : public BaseEnemy {
public:
    // Once, as its wave starts: it appears.
    virtual void SpawnBoss() {}
    AUTHORED(BaseEnemy)
};
