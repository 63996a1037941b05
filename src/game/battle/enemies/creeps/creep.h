#pragma once

#include "game/battle/enemies/base_enemy.h"

// The common small enemies of the formations. They dive, shoot and stalk when their wave orders it.
class Creep : public BaseEnemy {
public:
    Creep() { maxFlashAlpha = 0.65f; }   // under steady fire they would be white all the time

    void Action(ActionType action) override;
    void ActionEnd(ActionType action) override;
    void Die(bool killed) override;

    void Created() override;
    void Disabled() override;
    void BecameVisible() override;
    void Frame() override;

protected:
    // Glows, then fires straight down.
    Routine ShootStraight();
    // Turns its underside to the ship first. What the ship does while it glows is not followed.
    Routine ShootAimed();
    // The glow, and the limbs that go with it; when it ends the shot is fired.
    void ShowCharge(bool value);
    // Upright again, then it goes on bobbing.
    Tween TurnBack();

    Node* charging = nullptr;   // glows before a shot

private:
    Routine Charge();
    void SetAttacking(bool value);

    Vec2 earlier;   // where it was a frame ago
    AUTHORED(BaseEnemy, charging)
};
