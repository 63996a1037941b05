#pragma once

#include "enemies/base_enemy.h"

// The guest of a miniboss wave.
class MiniBoss : public BaseEnemy {
public:
    // Once, as its wave starts: it appears.
    virtual void SpawnMiniBoss() {}
    AUTHORED(BaseEnemy)
};
