#pragma once

#include <memory>

#include "game/battle/projectiles/bullet.h"

// The Overlord's bomb: slows down in flight, and bursts into a harmful ring at the screen's edge or on the ship.
class OverlordBullet : public Bullet {
public:
    // Shared by the bullets of one volley, so that only a few of their bursts make a sound.
    struct Volley {
        int size = 1, bursts = 0;
    };

    // `direction` must be normalized; `speed` is in units/s.
    void SetMoveBullet(Vec2 direction, float speed, std::shared_ptr<Volley> volley);
    void HitEnemy(BaseEnemy*) override { StartBoom(); }

    void FixedUpdate() override;

private:
    void StartBoom();

    BulletName ringName = "OverlordBulletRing";
    float speed = 0;
    std::shared_ptr<Volley> volley;
    PROPERTIES(Bullet, ringName)
};
