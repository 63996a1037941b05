#pragma once

#include "game/battle/projectiles/bullet.h"
#include "platform/scene/time.h"

// The shots of the Grenadier and the EliteSpark, which neither fires so far. Both live only in the upper right quarter
// of the screen.

// Holds a grenade's homing target and turn rate. It doesn't steer: grenades keep to their arc.
class GrenadierBulletSeeking : public Component {
public:
    void ChangeTarget(Vec2 point) { target = point; }
    // Sets the turn rate, in degrees/s.
    void CalculateSinCos(float turnRate) { rotSpeed = turnRate * Time::step; }
    void Cancel() { isSeeking = stopSeeking = false; }

    Vec2 target;
    float rotSpeed = 0;   // degrees per step
    bool isSeeking = false, stopSeeking = false;
    PROPERTIES(Component)
};

// A grenade that is thrown upwards and reaches the target's x at the top of its arc.
class GrenadierBullet : public Bullet {
public:
    void SetMoveBullet(Vec2 target);

    void OnSpawn() override { canMove = false; }
    void FixedUpdate() override;

private:
    float movingSpeed = 4;     // units/s, upwards at the launch
    float acceleration = -6;   // units/s²
    Vec2 velocity;
    bool canMove = false;
    PROPERTIES(Bullet, movingSpeed, acceleration)
};

// A spark that flies straight. Once it has reached its target's height, it flies on until it leaves the screen.
class EliteSparkBullet : public Bullet {
public:
    void SetMoveBullet(Vec2 heading, Node* target, float speed);

    void FixedUpdate() override;

private:
    float yRadius = 1;   // units around the target's height
    Ref<Node> targetPos;
    bool isBoom = false;
    PROPERTIES(Bullet, yRadius)
};
