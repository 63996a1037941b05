/*
 * Runs one endless firing coroutine from the moment the rock becomes visible until it goes out of
 * view or dies. Either the gun spins in Update while bursts are fired, or it turns to the ship,
 * fires and rests. Both loops share Shoot, which lights the charge, waits, then fires all guns.
 */
#include "game/battle/enemies/hazards/meteor_turret.h"

#include "game/battle/projectiles/aiming.h"
#include "game/battle/projectiles/bullet.h"

namespace {

constexpr float chargeTime = 0.25f;         // s
constexpr float bulletSpeedFactor = 0.6f;   // multiplies bulletSpeed
constexpr int burstShots = 3;
constexpr float burstDelay = 0.1f;   // s

}   // namespace

void MeteorTurret::Update() {
    BaseEnemy::Update();
    if (randomRotateGun) turret->SetLocalRotation(turret->LocalRotation() + rotateSpeed * Time::Delta());
}

void MeteorTurret::OnBecameVisible() {
    BaseEnemy::OnBecameVisible();
    StartCoroutine(randomRotateGun ? RotateShoot() : LockOnShoot());
}

void MeteorTurret::OnBecameInvisible() {
    BaseEnemy::OnBecameInvisible();
    // This can cut Shoot off in the middle of its wait, so the glow has to be put out here.
    StopCoroutines();
    ShowCharge(false);
}

Coroutine MeteorTurret::RotateShoot() {
    for (;;) {
        for (int shot = 0; shot < burstShots; ++shot) {
            co_await Shoot();
            co_await Seconds{burstDelay};
        }
        // With the default coolDown a cycle takes 3 * (0.25 + 0.1) + 2 = 3.05 s.
        co_await Seconds{coolDown};
    }
}

Coroutine MeteorTurret::LockOnShoot() {
    for (;;) {
        // Taken once per shot: the turret doesn't follow the ship while it turns or charges.
        const float angle = AngleToFace(*turret, DirectionToShip(GetNode()->WorldPosition()));
        co_await TweenLocalRotation(turret, turret->LocalRotation() + angle, TweenDuration::FromSpeed(rotateSpeed),
                                    {.ease = Ease::Linear});
        co_await Shoot();
        co_await Seconds{coolDown};
    }
}

Coroutine MeteorTurret::Shoot() {
    ShowCharge(true);
    co_await Seconds{chargeTime};
    ShowCharge(false);
    for (Node* gun : guns) {
        Bullet* bullet = FireBullet(bulletName, gun->WorldPosition(), -gun->Up(), bulletSpeed * bulletSpeedFactor);
        bullet->Floating(isFloating, floatSpeed);
    }
}

void MeteorTurret::ShowCharge(bool value) {
    for (Node* gun : guns) {
        if (Node* charge = gun->Child(size_t{0})) charge->SetActive(value);
    }
}

void MeteorTurret::Die(bool killed) {
    BaseEnemy::Die(killed);
    StopCoroutines();
    ShowCharge(false);
    if (killed) ReportKill("creep");
}

COMPONENT(MeteorTurret)
