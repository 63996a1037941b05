#pragma once

#include "platform/scene/node.h"

class BaseEnemy;

// Every shot of ship, drones and enemies. It flies straight on; what it touches decides that it was hit and calls
// HitEnemy, by which the shot ends in its own way.
class Bullet : public Component {
public:
    float damage = 0;
    Vec2 direction;   // the way of one physics step
    std::string bullletExplodeName = "BulletExplode";
    bool isFloating = false;
    float floatSpeed = 1;   // units/s, down the screen

    // The direction has length 1; the speed is in units a second.
    virtual void Setup(Vec2 direction, float speed, float damage);
    // None: the ship, another shot or the fallback target.
    virtual void HitEnemy(BaseEnemy* enemy);
    // It drifts down with whoever fired it.
    void Floating(bool isFloating, float floatSpeed);

    void PhysicsStep() override;
    void BecameInvisible() override;
    void Disabled() override;

protected:
    void ShowExplosion(float seconds);   // of real time

    AUTHORED(Component, damage, bullletExplodeName)
};

// A plain enemy shot that the player's shots can destroy.
class EnemyBullet : public Bullet {
public:
    void ContactBegan(const Contact& contact) override;
    void BecameInvisible() override;
    AUTHORED(Bullet)
};

// The shot of common enemies, with a tail as long as it is fast.
class CreepBullet : public Bullet {
public:
    void Setup(Vec2 direction, float speed, float damage) override;
    void HitEnemy(BaseEnemy* enemy) override;
    void BecameInvisible() override;

private:
    Node* trail = nullptr;
    AUTHORED(Bullet, trail)
};

// Goes on after a hit.
class UmpireBullet : public Bullet {
public:
    void HitEnemy(BaseEnemy*) override {}
    AUTHORED(Bullet)
};

// A blast that hits whatever stands in it, until it has left the screen.
class ZoneExplode : public Bullet {
public:
    void HitEnemy(BaseEnemy*) override {}
    void BecameInvisible() override;
    AUTHORED(Bullet)
};
