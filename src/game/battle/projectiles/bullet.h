#pragma once

#include "game/core/references.h"
#include "platform/scene/node.h"

class BaseEnemy;

// Base class of all ship, drone and enemy shots. Flies straight. The object it touches decides whether it was hit and
// calls HitEnemy, which ends the shot.
class Bullet : public Component {
public:
    float damage = 0;
    Vec2 direction;   // displacement per physics step
    EffectName bullletExplodeName = "BulletExplode";
    bool isFloating = false;
    float floatSpeed = 1;   // units/s, down the screen

    // `direction` is a unit vector; `speed` is in units/s.
    virtual void Setup(Vec2 direction, float speed, float damage);
    // `enemy` is null if it hit the ship, another shot or the fallback target.
    virtual void HitEnemy(BaseEnemy* enemy);
    // Makes it drift down along with the enemy that fired it.
    void Floating(bool isFloating, float floatSpeed);

    void FixedUpdate() override;
    void OnBecameInvisible() override;
    void OnDisable() override;

protected:
    void ShowExplosion(float seconds);   // real time

    PROPERTIES(Component, damage, bullletExplodeName)
};

// A plain enemy shot that the player's shots can destroy.
class EnemyBullet : public Bullet {
public:
    void OnContactBegin(const Contact& contact) override;
    void OnBecameInvisible() override;
    PROPERTIES(Bullet)
};

// A creep's shot; the trail's length depends on the speed.
class CreepBullet : public Bullet {
public:
    void Setup(Vec2 direction, float speed, float damage) override;
    void HitEnemy(BaseEnemy* enemy) override;
    void OnBecameInvisible() override;

private:
    Optional<Node*> trail;
    PROPERTIES(Bullet, trail)
};

// Keeps flying after a hit.
class UmpireBullet : public Bullet {
public:
    void HitEnemy(BaseEnemy*) override {}
    PROPERTIES(Bullet)
};

// A blast that hits everything inside it until it leaves the screen.
class ZoneExplode : public Bullet {
public:
    void HitEnemy(BaseEnemy*) override {}
    void OnBecameInvisible() override;
    PROPERTIES(Bullet)
};
