/*
 * Lets one class serve as an orbiting ring slot and as a free bullet, chosen in Setup by the
 * speed. An orbiting shuriken spins in place and reports through onSpent when it hits; a thrown
 * one behaves like a ShipBullet. WaitForThrow bridges the two by spawning a separate bullet.
 */
#include "game/battle/player/ships/corvus_shuriken.h"

#include "game/battle/pooling.h"
#include "platform/base/random.h"

constexpr float spinSpeed = 350;   // degrees/s
constexpr float wingScale = 1.1f;
constexpr float throwRadius = 0.1f;   // units from the ring's centre
constexpr float returnSpeed = 15;     // units/s

void CorvusShuriken::OnEnable() { GetNode()->SetWorldRotation(Random::gameplay.Float(0, 180)); }

void CorvusShuriken::Setup(Vec2 direction, float speed, float damage) {
    ShipBullet::Setup(direction, speed, damage);
    throwing = speed > 0;
    wing->SetActive(throwing);
    wing->SetLocalScale(wingScale);
}

void CorvusShuriken::FixedUpdate() {
    GetNode()->SetLocalRotation(GetNode()->LocalRotation() + spinSpeed * Time::step);
    if (throwing) ShipBullet::FixedUpdate();
}

void CorvusShuriken::HitEnemy(BaseEnemy* enemy) {
    if (throwing) return ShipBullet::HitEnemy(enemy);
    ShowExplosion(1);
    // Hidden before the callback, because the ring counts active nodes when it closes the gap.
    GetNode()->SetActive(false);
    if (onSpent) onSpent();
}

Coroutine CorvusShuriken::WaitForThrow(Throw plan) {
    wing->SetActive(true);
    wing->SetLocalScale(0);
    TweenLocalScale(wing, wingScale, plan.warningTime);
    MoveToRadius(throwRadius, plan.warningTime);
    co_await Seconds(plan.warningTime + plan.delay);
    Bullet* thrown = Pooling::Instance().SpawnBullet("CorvusShuriken");
    thrown->GetNode()->SetWorldPosition(GetNode()->WorldPosition());
    thrown->Setup({0, 1}, plan.speed, plan.damage);
    // Only hides the slot, which stays with its owner for reuse.
    GetNode()->SetActive(false);
}

void CorvusShuriken::CancelThrow(float distance) {
    // Stops a pending WaitForThrow before it can spawn its bullet.
    StopCoroutines();
    wing->SetActive(false);
    MoveToRadius(distance, TweenDuration::FromSpeed(returnSpeed));
}

// Keeps the direction and changes only the distance. As throwRadius isn't zero, CancelThrow can
// still find the way back out.
void CorvusShuriken::MoveToRadius(float radius, TweenDuration duration) {
    Tweens::StopAll(*GetNode());
    TweenLocalPosition(GetNode(), GetNode()->LocalPosition().Normalized() * radius, duration, {.ease = Ease::Linear});
}

COMPONENT(CorvusShuriken)
