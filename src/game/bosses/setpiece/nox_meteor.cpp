/*
 * Takes a meteor through a cycle: it flies into its slot, waits there, goes down by a shot or by
 * its own charge, and returns through Revive. While it is down only its stone is hidden; the node
 * stays active, so the ring goes on carrying it and its coroutines run on. `available` says
 * whether the boss may set it off, and the collider whether it can be shot.
 */
#include "game/bosses/setpiece/nox_meteor.h"

#include "game/core/in_game_sound.h"
#include "game/data/static.h"
#include "platform/base/random.h"
#include "platform/collision/collider.h"

namespace {

constexpr float flyInDistance = 15;   // units
constexpr float flyInTime = 2;        // s
constexpr float outerRadius = 4.5f;   // units; meteors beyond it are set off only in the screen's left half
constexpr float chargeTime = 0.8f;    // s

}   // namespace

COMPONENT(NoxMeteor)

void NoxMeteor::OnCreate() {
    BaseEnemy::OnCreate();
    // Kept from the start, because FlyIn moves the node away from its slot and needs the way back.
    myLocalPosition = GetNode()->LocalPosition();
}

void NoxMeteor::OnEnable() {
    BaseEnemy::OnEnable();
    rotateSpeed = Random::gameplay.Float(rotateRange.x, rotateRange.y);
}

void NoxMeteor::Update() { stone->SetLocalRotation(stone->LocalRotation() + rotateSpeed * Time::Delta()); }

void NoxMeteor::SetProp(float meteorHealth, Burst burst) {
    health.Set(meteorHealth);
    randomShot->randomSpeedMin = burst.minSpeed;
    randomShot->randomSpeedMax = burst.maxSpeed;
    randomShot->bulletCount = burst.bullets;
}

void NoxMeteor::ToPosition() {
    GetNode()->SetActive(true);
    StartCoroutine(FlyIn());
}

Coroutine NoxMeteor::FlyIn() {
    available = false;
    boxCollider->SetEnabled(false);
    // Starts straight outwards from the slot: (3, 4) has the direction (0.6, 0.8), so the flight
    // begins at (3, 4) + (9, 12) = (12, 16).
    GetNode()->SetLocalPosition(myLocalPosition + myLocalPosition.Normalized() * flyInDistance);
    stone->SetActive(true);
    co_await TweenLocalPosition(GetNode(), myLocalPosition, flyInTime, {.ease = Ease::Linear});
    boxCollider->SetEnabled(true);
    available = true;
}

bool NoxMeteor::Explodeable() const {
    // A slot 5 units out qualifies only at a world x below 0, one 4 units out anywhere up to the
    // right edge.
    const float maxX = myLocalPosition.Length() > outerRadius ? 0 : Static::MaxX();
    return GetNode()->IsActive() && inScreen && available && GetNode()->WorldPosition().x < maxX;
}

void NoxMeteor::ShootAndExplode() {
    // Cleared before the charge starts, so the boss can't choose the same meteor twice. The
    // collider stays on, and a meteor shot down while charging never fires.
    available = false;
    StartCoroutine(ChargeAndExplode());
}

Coroutine NoxMeteor::ChargeAndExplode() {
    chargeEffect->SetActive(true);
    co_await Seconds{chargeTime};
    randomShot->Fire();
    InGameSound::Instance()->BossBulletMedium();
    // Not Explode, which would stop this very coroutine before it got to Revive.
    GoDown();
    co_await Revive();
}

void NoxMeteor::TakeDamage(float damage) {
    if (!boxCollider->IsEnabled()) return;   // a second hit in the step that destroyed it
    HitFlash();
    InGameSound::Instance()->MiniBossGetHit();
    if (!health.TakeDamage(damage)) return;
    InGameSound::Instance()->EnemyDie();
    Explode();
    // Must follow Explode, whose StopCoroutines would otherwise end the revival too.
    StartCoroutine(Revive());
}

// It returns only on the far side of the ring, so that it never flies in through the ship.
Coroutine NoxMeteor::Revive() {
    co_await Seconds{respawnCoolDown};
    // Relies on the ring turning; in a still ring, a meteor below the centre would wait forever.
    co_await Until{[this] { return GetNode()->WorldPosition().y >= GetNode()->Parent()->WorldPosition().y; }};
    health.Set(health.maxHealth);
    co_await FlyIn();
}

void NoxMeteor::Explode() {
    StopCoroutines();
    GoDown();
}

void NoxMeteor::GoDown() {
    ShowExplosion();
    chargeEffect->SetActive(false);
    stone->SetActive(false);
    boxCollider->SetEnabled(false);
    available = false;
}
