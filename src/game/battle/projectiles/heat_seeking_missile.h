#pragma once

#include "game/battle/projectiles/bullet.h"
#include "platform/collision/layers.h"

class Seeking;

// A missile that steers towards a target for some seconds, or flies straight on if it gets none.
class HeatSeekingMissile : public Bullet {
public:
    // Once it has been placed. The acceleration has no effect on it: a missile keeps its speed.
    virtual void Shoot(Node* target, Vec2 initDirection, float acceleration, bool splashDamage);
    void HitEnemy(BaseEnemy* enemy) override;

    // From its own damage, or a value that is given.
    void SetDamage(int shipLevel, float damageMultiply);
    void SetDamage(float damage) { this->damage = damage; }
    void SetSpeed(float speed) { this->speed = speed; }
    void SetRotateSpeed(float rotateSpeed) { this->rotateSpeed = rotateSpeed; }

    void Created() override;
    void PhysicsStep() override;

protected:
    // Its explosion, and back to the pool.
    void Explode(const std::string& effectName);

    Seeking* seeking = nullptr;
    bool nonTarget = true;         // flies straight
    bool doSplashDamage = false;   // hits those around its victim too
    float speed = 9;               // units/s
    float rotateSpeed = 240;       // degrees/s
    float baseDamage = 10;         // before the ship's upgrades
    float splashRange = 1.2f;      // units
    Layers enemyMask = "Enemy";
    float timeLife = 0;   // s of steering that are left
    AUTHORED(Bullet, speed, rotateSpeed, baseDamage, splashRange, enemyMask)
};

// One that is gone as soon as it has left the screen, though it may still steer.
class HomingMissile : public HeatSeekingMissile {
public:
    void BecameInvisible() override;
    AUTHORED(HeatSeekingMissile)
};

// Turns on the spot just after its launch, then steers less and less.
class RocketeerHomingMissile : public HomingMissile {
public:
    void SetNormalRotateSpeed(float speed) { normalRotateSpeed = speed; }
    void Shoot(Node* target, Vec2 initDirection, float acceleration, bool splashDamage) override;
    void HitEnemy(BaseEnemy* enemy) override;

private:
    Routine DecreaseTurnRate();

    float startingRotateSpeed = 540, startingRotateDuration = 0.25f;   // degrees/s, s
    float normalRotateSpeed = 200, normalRotateDuration = 1;
    AUTHORED(HomingMissile, startingRotateSpeed, startingRotateDuration, normalRotateSpeed, normalRotateDuration)
};
