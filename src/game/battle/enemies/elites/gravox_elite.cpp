#include "game/battle/enemies/elites/elite.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/toxic_box.h"
#include "game/battle/projectiles/toxic_zone.h"
#include "game/core/in_game_sound.h"
#include "game/data/levels/bezier_curve.h"
#include "game/data/static.h"
#include "platform/animation/animator.h"
#include "platform/base/random.h"
#include "platform/graphics/particles.h"

namespace {

constexpr float restTime = 1;          // s
constexpr float warningTime = 1;       // s from the ring to the attack clip
constexpr float bottomMargin = 1.5f;   // units
constexpr float minDrop = 2.5f;        // units below the elite
constexpr float throwSpeed = 8.75f;    // units/s
constexpr float driftSpeed = 2;        // units/s
constexpr float burnTime = 2;          // s

}   // namespace

// Marks a point above the ship and lobs a toxic box there; the cloud then drifts down.
class GravoxElite : public Elite {
public:
    void StartSelfBehavior() override;
    void Die(bool killed) override;
    void Shoot() { StartCoroutine(MoveBullet()); }

private:
    Coroutine BravoxElitesShoot();
    Vec2 GetToxicZoneTargetPosition() const;
    Coroutine MoveBullet();

    Node* spawnButtlet = nullptr;
    Particles* fxShoot = nullptr;
    BulletName zoneName = "ToxicZoneGravoxElite";
    Ref<ToxicZone> toxicZone;
    Ref<Node> goBullet;
    METHODS(Shoot)
    REQUIRED_EVENTS(Shoot)
    PROPERTIES(Elite, spawnButtlet, fxShoot, zoneName)
};

void GravoxElite::StartSelfBehavior() {
    animator->SetEnabled(true);
    StartCoroutine(BravoxElitesShoot());
}

Coroutine GravoxElite::BravoxElitesShoot() {
    for (;;) {
        co_await Seconds{restTime};
        shooting = true;
        toxicZone =
            Pooling::Instance().SpawnObject(zoneName, GetToxicZoneTargetPosition(), true, "Bullets/")->Get<ToxicZone>();
        toxicZone->SpawnAlertZone();
        ShowCharge(true);
        co_await Seconds{warningTime};
        charging->SetActive(false);
        TriggerAttack({.index = 1});
        co_await Until{[this] { return !shooting; }};
    }
}

Vec2 GravoxElite::GetToxicZoneTargetPosition() const {
    Vec2 point = PointAboveShip(spawnButtlet->WorldPosition(), Random::gameplay.Float(2, 3));
    point.y = std::max(std::min(point.y, GetNode()->WorldPosition().y - minDrop), Static::MinY() + bottomMargin);
    return point;
}

Coroutine GravoxElite::MoveBullet() {
    if (toxicZone) {
        const Vec2 from = spawnButtlet->WorldPosition(), to = toxicZone->GetNode()->WorldPosition();
        const Vec2 control = LobControlPoint(from, to);
        auto path = BezierCurve::GetQuadraticBezierCurve(Distance(from, to) / throwSpeed, from, control, to);
        fxShoot->Play();
        InGameSound::Instance()->EliteShoot();
        goBullet = Pooling::Instance().SpawnObject(bulletName, from, true, "Bullets/");
        co_await LobIntoZone(goBullet, std::move(path), toxicZone, driftSpeed, burnTime);
        InGameSound::Instance()->BossPoison();
    }
    shooting = false;
}

void GravoxElite::Die(bool killed) {
    Elite::Die(killed);
    if (toxicZone) toxicZone->DestroyToxicZone();
    Pooling::Instance().ReturnObject(goBullet);
}

COMPONENT(GravoxElite)
