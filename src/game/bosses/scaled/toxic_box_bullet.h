#pragma once

#include "game/battle/projectiles/toxic_box.h"

// Gravox's canister of poison. It finishes its flight even if the boss's phase ends, and then returns to the pool.
class ToxicBoxBullet : public ToxicBox {
public:
    // Follows the curve and bursts into a toxic zone that drifts down at `floatingSpeed` units/s.
    void Shoot(std::vector<Vec2> curve, float floatingSpeed);
    // Flies straight and leaves a toxic zone every `spawnToxicFreq` seconds.
    void ShootAndSpawnToxic(Vec2 direction, float speed, float spawnToxicFreq);

private:
    Coroutine MoveAndLeaveToxic(Vec2 velocity, float spawnToxicFreq);
    PROPERTIES(ToxicBox)
};
