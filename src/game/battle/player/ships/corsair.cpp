#include "game/battle/enemies/base_enemy.h"
#include "game/battle/player/ship_bullet.h"
#include "game/battle/player/ship_hull.h"
#include "game/battle/player/ships/base_ship.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/area_damage.h"
#include "game/core/in_game_sound.h"
#include "platform/animation/animator.h"

constexpr float rocketInterval = 0.15f;   // s

// Accelerates straight up and bursts on an enemy, dealing its neighbours the same damage.
class CorsairRocket : public Bullet {
    void FixedUpdate() override {
        Bullet::FixedUpdate();
        direction.y += acceleration * Time::step * Time::step;
    }
    void HitEnemy(BaseEnemy* enemy) override {
        if (enemy && enemy->inScreen) {
            DamageEnemies(
                {.center = GetNode()->WorldPosition(), .radius = aoe, .damage = damage, .except = enemy->GetNode()});
            ShowExplosion(1);
        }
        Pooling::Instance().ReturnBullet(this);
    }

    float acceleration = 20;   // units/s²
    float aoe = 0.5f;          // burst radius, units
    PROPERTIES(Bullet, acceleration, aoe)
};

class CorsairBullet : public ShipBullet {
    PROPERTIES(ShipBullet)
};

// Narrow volleys, and rockets from one pod after the other.
class ShipCorsair : public BaseShip {
    // Runs on the hull: a salvo is completed after ShipStop, but ends when the ship is hidden.
    void TurretGun() override { hull->StartCoroutine(ShootTurret()); }
    Coroutine ShootTurret();
    PROPERTIES(BaseShip)
};

Coroutine ShipCorsair::ShootTurret() {
    if (auto* sound = InGameSound::Instance()) sound->RocketLaunch();
    animator->Play("Turret");
    for (size_t point = 0; point < turretGun.muzzles.size(); ++point) {
        Shoot(turretGun, point, turretGun.bulletName, turretGun.damage);
        co_await Seconds(rocketInterval);
    }
}

COMPONENT(ShipCorsair)
COMPONENT(CorsairRocket)
COMPONENT(CorsairBullet)
