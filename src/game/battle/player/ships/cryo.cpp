#include "game/battle/effects/play_effect.h"
#include "game/battle/player/ships/base_ship.h"
#include "game/battle/player/ships/cryo_ice.h"
#include "game/battle/projectiles/area_damage.h"
#include "platform/graphics/sprite.h"

constexpr std::array fragmentCounts{6, 8, 8, 8};   // per ice shot, by evolve step
constexpr float firstSalvoDelay = 1.5f;            // s
constexpr float shardAcceleration = 30;            // units/s²

// A shell of ice around the ship. It stops one shot or damages one enemy, then breaks and grows back.
class CryOIceShield : public Component {
public:
    float damage = 100;

    void RestoreShield() { SetTimeToWhole(defaultRestoreTime); }

private:
    void Update() override {
        if (timeToWhole > 0) SetTimeToWhole(timeToWhole - Time::Delta());
    }
    void OnContactBegin(const Contact& contact) override {
        if (!DestroyShot(*contact.other) && !DamageEnemy(*contact.other, damage)) return;
        SetTimeToWhole(coolDownRate);
        PlayEffect(shieldBreakEffectName, GetNode()->WorldPosition());
    }
    void SetTimeToWhole(float seconds) {
        timeToWhole = seconds;
        spriteRenderer->alpha = std::clamp(1 - seconds / defaultRestoreTime, 0.0f, 1.0f);
        boxCollider->SetEnabled(seconds <= 0);
    }

    // A count-down rather than a coroutine, so that it goes on after a revive.
    float timeToWhole = 0;          // s
    float coolDownRate = 15;        // s from a break until it is whole
    float defaultRestoreTime = 1;   // s of that in which it fades in
    Sprite* spriteRenderer = nullptr;
    Collider* boxCollider = nullptr;
    EffectName shieldBreakEffectName = "CryO_Ice_Hit";
    PROPERTIES(Component, coolDownRate, defaultRestoreTime, spriteRenderer, boxCollider, shieldBreakEffectName)
};

// Ice shots that burst into fragments, and an ice shield. Its last form also releases homing shards.
class ShipCryo : public BaseShip {
    void SetupShip(const std::string& shipId, int shipEvolve, int shipLevel) override;
    void SetGunDamage() override;
    void EnableShip() override;
    void OnShipIn() { iceShield->RestoreShield(); }
    void TurretGun() override;
    void OverloadTurretGun() override { ShootIce(); }
    void SubTurretGun() override;
    void ShootIce();

    CryOIceShield* iceShield = nullptr;
    FlareName homingIce;
    METHODS(OnShipIn)
    PROPERTIES(BaseShip, iceShield, homingIce)
};

void ShipCryo::SetupShip(const std::string& shipId, int shipEvolve, int shipLevel) {
    BaseShip::SetupShip(shipId, shipEvolve, shipLevel);
    iceShield->GetNode()->SetParent(ActiveShip()->Child("Flight"), Node::Keep::Local);   // to fly out with the ship
    subTurretGun.attackCoolDown = firstSalvoDelay;
}

void ShipCryo::SetGunDamage() {
    BaseShip::SetGunDamage();
    iceShield->damage = turretGun.damage;
}

// A ship that is switched to has no fly-in.
void ShipCryo::EnableShip() {
    BaseShip::EnableShip();
    OnShipIn();
}

// The crystal on the nose leaves with the shot and grows back.
void ShipCryo::TurretGun() {
    ShootIce();
    auto* crystal = ActiveShip()->FindDescendant("turret-ice")->Get<Sprite>();
    crystal->alpha = 0;
    TweenAlpha(crystal, 1, turretGun.attackSpeed / 2, {.ease = Ease::Linear});
}

void ShipCryo::ShootIce() {
    for (size_t point = 0; point < turretGun.muzzles.size(); ++point) {
        auto* ice = Shoot(turretGun, point, turretGun.bulletName, turretGun.damage)->GetNode()->Get<CryoIce>();
        ice->scatterCount = fragmentCounts[static_cast<size_t>(currentShipEvolve)];
    }
}

void ShipCryo::SubTurretGun() {
    if (!IsLastForm()) return;
    Vec2 position = GetNode()->WorldPosition();
    PlayEffect("CryO_Ice_Exp", position);
    for (Vec2 diagonal : {Vec2{1, 1}, {-1, 1}, {-1, -1}, {1, -1}}) {
        Flare::Spawn<CryOHomingIce>(homingIce, position)
            ->Launch({.damage = subTurretGun.damage,
                      .direction = diagonal,
                      .maxSpeed = subTurretGun.bulletSpeed,
                      .acceleration = shardAcceleration});
    }
}

COMPONENT(ShipCryo)
COMPONENT(CryOIceShield)
