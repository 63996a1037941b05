#pragma once

#include "game/battle/enemies/base_enemy.h"

// The small common enemies of a formation. They dive, shoot and stalk on the wave's command.
class Creep : public BaseEnemy {
public:
    Creep() { maxFlashAlpha = 0.65f; }   // at full alpha, steady fire would keep them white

    void Action(ActionType action) override;
    void ActionEnd(ActionType action) override;
    void Die(bool killed) override;

    void OnCreate() override;
    void OnDisable() override;
    void OnBecameVisible() override;
    void Update() override;

protected:
    // Glows, then fires straight down.
    Coroutine ShootStraight();
    // Aims at the ship first; doesn't track it while charging.
    Coroutine ShootAimed();
    // Shows the charge glow and animation; false plays the shoot animation.
    void ShowCharge(bool value);
    // Rotates upright, then resumes bobbing.
    Tween TurnBack();

    Node* charging = nullptr;   // glows before a shot

private:
    Coroutine Charge();
    void SetAttacking(bool value);

    Vec2 lastPosition;   // last frame's position
    PROPERTIES(BaseEnemy, charging)
};
