/*
 * Provides the steps of an attack as coroutines and tweens that derived enemies can await in turn,
 * as HeavyShot does. Bobbing stops while the enemy aims and resumes once TurnBack has finished.
 */
#include "game/battle/enemies/armed_enemy.h"

#include "game/battle/projectiles/aiming.h"
#include "game/core/in_game_sound.h"
#include "platform/animation/animator.h"
#include "platform/base/random.h"

constexpr float turnBackTime = 0.2f;   // s
constexpr float heavyChargeTime = 1;   // s

// A random offset keeps neighbours from bobbing in sync.
void ArmedEnemy::OnCreate() {
    BaseEnemy::OnCreate();
    if (Node* body = Body())
        body->SetLocalPosition(body->LocalPosition() + Vec2{0, Random::gameplay.Float(-bobOffset, bobOffset)});
}

void ArmedEnemy::OnBecameVisible() {
    BaseEnemy::OnBecameVisible();
    Bob(true, true);
}

void ArmedEnemy::ShowCharge(bool value) {
    if (charging) charging->SetActive(value);
    if (animator) animator->Trigger(value ? "Charge" : "Shoot");
}

Coroutine ArmedEnemy::Aim(float seconds) {
    // Bobbing ends without the return to rest, so the body stays where it is during the shot.
    Bob(false, false);
    co_await FaceShip();
    co_await Charge(seconds);
}

Coroutine ArmedEnemy::Charge(float seconds) {
    ShowCharge(true);
    {
        // The block limits the life of the loop, which ends before the shot is heard.
        LoopingSound sound(&InGameSound::EliteChargeLoop);
        co_await Seconds{seconds};
    }
    InGameSound::Instance()->EliteShoot();
    ShowCharge(false);
}

Tween ArmedEnemy::TurnBack() {
    return TweenLocalRotation(GetNode(), 0, turnBackTime, {.onComplete = [this] { Bob(true, true); }});
}

Coroutine ArmedEnemy::HeavyShot(Node* muzzle, float speed) {
    // Keeps isFree false until the enemy has turned back, so no order can interrupt the shot.
    shooting = true;
    co_await Aim(heavyChargeTime);
    FireBullet("TankerBullet", muzzle->WorldPosition(), -muzzle->Up(), speed);
    co_await TurnBack();
    shooting = false;
}

void ArmedEnemy::TakeDamage(float damage) {
    BaseEnemy::TakeDamage(damage);
    // Plays for every hit, including the one that kills.
    if (hitSound == EliteHitSound::Light) InGameSound::Instance()->EliteGetHit();
    if (hitSound == EliteHitSound::Armored) InGameSound::Instance()->EliteTankGetHit();
}

void ArmedEnemy::Die(bool killed) {
    BaseEnemy::Die(killed);
    // An attack may be cut off at any wait, so the lines that would have ended it never run. The
    // flag, the glow and the rotation are therefore reset here.
    StopCoroutines();
    shooting = false;
    if (charging) charging->SetActive(false);
    GetNode()->SetLocalRotation(0);
}

void ArmedEnemy::OnDisable() {
    if (animator) animator->SetEnabled(false);
    Bob(false, true);
}
