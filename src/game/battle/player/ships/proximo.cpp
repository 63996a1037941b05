#include "game/battle/effects/play_effect.h"
#include "game/battle/player/flare.h"
#include "game/battle/player/ship_bullet.h"
#include "game/battle/player/ships/base_ship.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/area_damage.h"
#include "game/core/in_game_sound.h"
#include "game/data/static.h"
#include "platform/animation/animator.h"
#include "platform/graphics/beam.h"

constexpr float chargeTime = 0.5f;                        // s; the "Turret" clip matches it
constexpr std::array burstRadii{2.f, 2.3f, 2.3f, 2.3f};   // units, by evolve step
constexpr float shipBurstRadius = 1.5f;                   // units
constexpr float flightDistance = 5;                       // units
constexpr float linkTime = 0.35f;                         // s

// Flies straight up and bursts on an enemy or at the end of its range, damaging enemies and erasing their shots.
class ProximoEnergySphere : public Flare {
public:
    struct Shot {
        float damage = 0, speed = 0, radius = 0;
        Node* linkedShip = nullptr;   // if set, there is a second burst around it
    };
    void Launch(const Shot& shot);

private:
    void FixedUpdate() override;
    void OnContactBegin(const Contact& contact) override;
    Coroutine Trigger();
    void BurstAt(Vec2 center, float burstRadius);

    float radius = 0, maxY = 0;
    Ref<Node> linkedShip;
    Node* body = nullptr;   // shown in flight
    Beam* linkLine = nullptr;
    EffectName burstName;   // drawn for a radius of 1
    PROPERTIES(Flare, body, linkLine, burstName)
};

void ProximoEnergySphere::Launch(const Shot& shot) {
    Setup(shot.damage);
    direction = {0, shot.speed};
    radius = shot.radius;
    linkedShip = shot.linkedShip;
    maxY = GetNode()->WorldPosition().y + flightDistance;
    body->SetActive(true);
    linkLine->SetEnabled(false);
    boxCollider->SetEnabled(true);
}

void ProximoEnergySphere::FixedUpdate() {
    if (!body->IsActive()) return;
    Advance(direction);
    if (GetNode()->WorldPosition().y >= maxY) StartCoroutine(Trigger());
}

void ProximoEnergySphere::OnContactBegin(const Contact& contact) {
    if (contact.OtherHasTag("Enemy")) StartCoroutine(Trigger());
}

Coroutine ProximoEnergySphere::Trigger() {
    body->SetActive(false);
    boxCollider->SetEnabled(false);
    if (auto* sound = InGameSound::Instance()) sound->ProximoTurret();
    BurstAt(GetNode()->WorldPosition(), radius);
    if (linkedShip && linkedShip->IsActiveInHierarchy()) {
        linkLine->SetEnds(GetNode()->WorldPosition(), linkedShip->WorldPosition());
        linkLine->SetEnabled(true);
        BurstAt(linkedShip->WorldPosition(), shipBurstRadius);
        linkLine->alpha = 1;
        co_await TweenAlpha(linkLine, 0, linkTime, {.ease = Ease::InQuad});
    }
    Pooling::Instance().ReturnFlare(this);
}

void ProximoEnergySphere::BurstAt(Vec2 center, float burstRadius) {
    PlayEffect(burstName, center)->SetLocalScale(burstRadius);
    DamageEnemies({.center = center, .radius = burstRadius, .damage = damage, .effect = flareExplodeName});
    DestroyEnemyShots(center, burstRadius);
}

// Vanishes just above the screen.
class ProximoBullet : public ShipBullet {
    void FixedUpdate() override {
        ShipBullet::FixedUpdate();
        if (GetNode()->WorldPosition().y >= Static::MaxY() + 1) HitEnemy(nullptr);
    }
    PROPERTIES(ShipBullet)
};

// Its guns fire in a ripple, and its turret charges and launches an energy sphere.
class ShipProximo : public BaseShip {
    void TurretGun() override { StartCoroutine(ShootTurretGun()); }
    Coroutine ShootTurretGun();

    FlareName sphere;
    PROPERTIES(BaseShip, sphere)
};

Coroutine ShipProximo::ShootTurretGun() {
    animator->Play("Turret");
    co_await Seconds(chargeTime);
    Flare::Spawn<ProximoEnergySphere>(sphere, mainGun.muzzles.front()->WorldPosition())
        ->Launch({.damage = turretGun.damage,
                  .speed = turretGun.bulletSpeed,
                  .radius = burstRadii[static_cast<size_t>(currentShipEvolve)],
                  .linkedShip = IsLastForm() ? GetNode() : nullptr});
    turretGun.currentAttackSpeed = turretGun.attackSpeed;   // a rate bonus lasts for one shot
}

COMPONENT(ShipProximo)
COMPONENT(ProximoEnergySphere)
COMPONENT(ProximoBullet)
