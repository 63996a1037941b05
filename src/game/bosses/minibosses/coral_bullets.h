#pragma once

#include "game/battle/projectiles/bullet.h"

// Flies straight until it leaves the screen.
class CoralBullet : public Bullet {
public:
    void OnBecameInvisible() override;
    PROPERTIES(Bullet)
};

// Slows down while it swells to a random size, and pops after a few seconds.
class BubbleBullet : public CoralBullet {
public:
    void Setup(Vec2 direction, float speed, float damage) override;

    void OnCreate() override { firstScale = GetNode()->LocalScale(); }
    void FixedUpdate() override;

private:
    Vec2 firstScale;
    Vec2 braking;                          // taken from the displacement in each step
    float speedBigger = 0, maxScale = 0;   // scale/s, scale
    float age = 0;                         // s
    PROPERTIES(CoralBullet)
};

// Flies on after a hit, and bursts into a ring of bullets.
class EggBullet : public CoralBullet {
public:
    void SetUpBulletEgg(float burstTime, float bulletSpeed) { StartCoroutine(Burst(burstTime, bulletSpeed)); }
    void HitEnemy(BaseEnemy*) override {}

private:
    Coroutine Burst(float delay, float bulletSpeed);

    BulletName bulletEgg = "BossBullet/CoralBullet";
    PROPERTIES(CoralBullet, bulletEgg)
};
