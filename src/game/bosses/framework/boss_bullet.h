#pragma once

#include "game/battle/projectiles/bullet.h"

// A shot that its shooter moves: a gun sends it off once and for all, a boss leads it by a routine or a tween.
// The player can't shoot it down.
class BossBullet : public Bullet {
public:
    struct Flight {
        float speed = 0, acceleration = 0;   // units/s, units/s²
        float minSpeed = 0, maxSpeed = 0;    // the acceleration ends there; a start beyond them is kept
    };
    // The direction has length 1.
    void Fly(Vec2 direction, Flight flight);

    void HitEnemy(BaseEnemy* enemy) override;
    void Taken() override { flight = {}; }
    void PhysicsStep() override;
    void BecameInvisible() override;

private:
    Flight flight;
    AUTHORED(Bullet)
};
