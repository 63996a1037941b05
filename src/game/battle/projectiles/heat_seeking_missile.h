#pragma once

#include "game/battle/projectiles/bullet.h"

class Seeking;

// A missile that steers towards a target for a few seconds, or flies straight if it has none.
class HeatSeekingMissile : public Bullet {
public:
    // Call after positioning it. `acceleration` has no effect: a missile keeps its speed.
    virtual void Shoot(Node* target, Vec2 initDirection, float acceleration, bool splashDamage);
    void ShootAtShip(Vec2 initDirection);   // for enemies
    void HitEnemy(BaseEnemy* enemy) override;

    // Scales baseDamage, or sets the damage directly.
    void SetDamage(int shipLevel, float damageMultiply);
    void SetDamage(float damage) { this->damage = damage; }
    void SetSpeed(float speed) { this->speed = speed; }
    void SetRotateSpeed(float rotateSpeed) { this->rotateSpeed = rotateSpeed; }

    void OnCreate() override;
    void FixedUpdate() override;

protected:
    // Shows the explosion and returns to the pool.
    void Explode(const std::string& effectName);

    Seeking* seeking = nullptr;
    bool nonTarget = true;         // flies straight
    bool doSplashDamage = false;   // also damages nearby enemies
    float speed = 9;               // units/s
    float rotateSpeed = 240;       // degrees/s
    float baseDamage = 10;         // before the ship's upgrades
    float splashRange = 1.2f;      // units
    float timeLife = 0;            // s of steering left
    PROPERTIES(Bullet, speed, rotateSpeed, baseDamage, splashRange)
};

// The power-up's missile. It steers for as long as it has a target, and bursts if it circles one that it can't reach.
// Without a target it curves to a random point on the edge of the play area and bursts there.
class ItemHeatSeekingMissile : public HeatSeekingMissile {
public:
    void Shoot(Node* target, Vec2 initDirection, float acceleration, bool splashDamage) override;
    void FixedUpdate() override;

private:
    bool randomHit = false;   // flying to `destination`; `direction` is then a unit vector
    Vec2 destination;
    PROPERTIES(HeatSeekingMissile)
};

// A missile that is removed as soon as it leaves the screen, even while steering.
class HomingMissile : public HeatSeekingMissile {
public:
    void OnBecameInvisible() override;
    PROPERTIES(HeatSeekingMissile)
};

// Turns sharply just after launch, then steers less and less.
class RocketeerHomingMissile : public HomingMissile {
public:
    void SetNormalRotateSpeed(float speed) { normalRotateSpeed = speed; }
    void Shoot(Node* target, Vec2 initDirection, float acceleration, bool splashDamage) override;
    void HitEnemy(BaseEnemy* enemy) override;

protected:
    virtual Coroutine DecreaseTurnRate();

    float startingRotateSpeed = 540, startingRotateDuration = 0.25f;   // degrees/s, s
    float normalRotateSpeed = 200, normalRotateDuration = 1;
    PROPERTIES(HomingMissile, startingRotateSpeed, startingRotateDuration, normalRotateSpeed, normalRotateDuration)
};

// The bosses' missile with the same flight. Several bosses share its pool, so SetSpeed lasts for one launch.
class DarkValiantMissile : public RocketeerHomingMissile {
public:
    void OnCreate() override;
    void OnSpawn() override { speed = prefabSpeed; }

private:
    float prefabSpeed = 0;
    PROPERTIES(RocketeerHomingMissile)
};
