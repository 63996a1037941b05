#include "game/battle/enemies/base_enemy.h"
#include "game/battle/player/flare.h"
#include "game/battle/player/ships/base_ship.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/area_damage.h"
#include "game/battle/projectiles/bullet.h"
#include "game/core/in_game_sound.h"
#include "platform/animation/animator.h"

constexpr float splashRadius = 1;     // units
constexpr float splashShare = 0.5f;   // of the missile's damage

// Flies straight and bursts on the first on-screen enemy, damaging its neighbours too.
class SpitfireMissile : public Bullet {
    void HitEnemy(BaseEnemy* enemy) override {
        if (!enemy || !enemy->inScreen) return;
        DamageEnemies({.center = GetNode()->WorldPosition(),
                       .radius = splashRadius,
                       .damage = damage * splashShare,
                       .except = enemy->GetNode()});
        ShowExplosion(1);
        Pooling::Instance().ReturnBullet(this);
    }
    PROPERTIES(Bullet)
};

// A crescent that flies straight up and cuts through every enemy and shot on screen.
class SpitFireGetsu : public Flare {
public:
    void Launch(float damage, float speed) {
        Setup(damage);
        direction = {0, speed};
        boxCollider->SetEnabled(true);
    }

private:
    void FixedUpdate() override { Advance(direction); }
    void OnBecameInvisible() override { boxCollider->SetEnabled(false); }
    void OnContactBegin(const Contact& contact) override { Strike(*contact.other, flareExplodeName); }
    PROPERTIES(Flare)
};

// A fan of bullets that is strongest in the middle, splash missiles and, in its later forms, piercing crescents.
class ShipSpitfire : public BaseShip {
    void Start() override { Pooling::Instance().Prewarm("SpitfireMissleExplode", "Effects/", 2); }
    void TurretGun() override { ShootMissiles(turretGun.bulletName); }
    void OverloadTurretGun() override { ShootMissiles(overloadMissile); }
    void SubTurretGun() override;
    void ShootMissiles(const std::string& name);

    BulletName overloadMissile;
    FlareName getsu;
    PROPERTIES(BaseShip, overloadMissile, getsu)
};

void ShipSpitfire::ShootMissiles(const std::string& name) {
    if (auto* sound = InGameSound::Instance()) sound->SpitfireMissile();
    animator->Play("Turret");
    for (size_t point = 0; point < turretGun.muzzles.size(); ++point) Shoot(turretGun, point, name, turretGun.damage);
}

void ShipSpitfire::SubTurretGun() {
    for (Node* muzzle : subTurretGun.muzzles) {
        Flare::Spawn<SpitFireGetsu>(getsu, muzzle->WorldPosition())
            ->Launch(subTurretGun.damage, subTurretGun.bulletSpeed);
    }
}

COMPONENT(ShipSpitfire)
COMPONENT(SpitfireMissile)
COMPONENT(SpitFireGetsu)
