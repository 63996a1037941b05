#pragma once

#include "game/battle/enemies/armed_enemy.h"

// The small common enemies of a formation. They dive, shoot and stalk on the wave's command.
class Creep : public ArmedEnemy {
public:
    Creep() { maxFlashAlpha = 0.65f; }   // at full strength, steady fire would wash out their colours

    void Action(ActionType action) override;
    void ActionEnd(ActionType action) override;
    void Die(bool killed) override;

    void Update() override;

protected:
    // Glows, then fires straight down.
    Coroutine ShootStraight();
    // Aims at the ship first; doesn't track it while charging.
    Coroutine ShootAimed();

private:
    Coroutine ChargeShot();
    void FireShot(Vec2 direction, float speed);
    void SetAttacking(bool value);

    Vec2 lastPosition;   // last frame's position
    PROPERTIES(ArmedEnemy)
};
