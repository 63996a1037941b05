#include "game/battle/projectiles/heat_seeking_missile.h"

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/seeking.h"
#include "game/data/formula.h"
#include "platform/collision/contacts.h"

constexpr float steeringTime = 3;   // s

void HeatSeekingMissile::OnCreate() {
    Bullet::OnCreate();
    seeking = GetNode()->Get<Seeking>();
}

void HeatSeekingMissile::SetDamage(int shipLevel, float damageMultiply) {
    damage = baseDamage * Formula::GetShipUpgradeModifier(shipLevel) * damageMultiply;
}

void HeatSeekingMissile::Shoot(Node* target, Vec2 initDirection, float acceleration, bool splashDamage) {
    timeLife = steeringTime;
    doSplashDamage = splashDamage;
    nonTarget = target == nullptr;
    if (target) {
        seeking->TargetSeeking(
            target,
            {.turnRate = rotateSpeed, .speed = speed, .direction = initDirection, .acceleration = acceleration});
    } else {
        GetNode()->SetWorldRotation(initDirection.Angle());
        direction = initDirection * speed * Time::step;
    }
}

void HeatSeekingMissile::FixedUpdate() {
    if (nonTarget) Bullet::FixedUpdate();
    if (timeLife <= 0) return;
    timeLife -= Time::step;
    if (timeLife <= 0) seeking->stopSeeking = true;
}

void HeatSeekingMissile::HitEnemy(BaseEnemy* enemy) {
    if (!enemy || !doSplashDamage) return Explode(bullletExplodeName);
    for (const auto& hit : Contacts::OverlapCircle(GetNode()->WorldPosition(), splashRange, enemyMask)) {
        auto* nearby = hit.node->Get<BaseEnemy>();
        if (nearby && nearby != enemy) nearby->TakeDamage(damage);
    }
    Explode("SpitfireMissleExplode");
}

void HeatSeekingMissile::Explode(const std::string& effectName) {
    Node* explosion = Pooling::Instance().SpawnObject(effectName, GetNode()->WorldPosition(), true, "Effects/");
    Pooling::Instance().ReturnObject(explosion, 1.5f);
    seeking->Cancel();
    Pooling::Instance().ReturnObject(GetNode());
}

void HomingMissile::OnBecameInvisible() {
    if (!GetNode()->IsActiveInHierarchy()) return;
    seeking->Cancel();
    Pooling::Instance().ReturnObject(GetNode());
}

void RocketeerHomingMissile::Shoot(Node* target, Vec2 initDirection, float acceleration, bool splashDamage) {
    rotateSpeed = startingRotateSpeed;
    HeatSeekingMissile::Shoot(target, initDirection, acceleration, splashDamage);
    StartCoroutine(DecreaseTurnRate());
}

Coroutine RocketeerHomingMissile::DecreaseTurnRate() {
    constexpr float cruiseTurnRate = 200;   // degrees/s, after the initial sharp turn
    auto reduce = [this](float rate) {
        rotateSpeed -= rate * Time::Delta();
        seeking->CalculateSinCos(rotateSpeed);
    };
    float rate = (rotateSpeed - normalRotateSpeed) / startingRotateDuration;
    while (rotateSpeed > cruiseTurnRate) {
        reduce(rate);
        co_await NextFrame{};
    }
    rate = rotateSpeed / normalRotateDuration;
    while (rotateSpeed > 0) {
        reduce(rate);
        co_await NextFrame{};
    }
}

void RocketeerHomingMissile::HitEnemy(BaseEnemy*) { Explode(bullletExplodeName); }

COMPONENT(HeatSeekingMissile)
COMPONENT(HomingMissile)
COMPONENT(RocketeerHomingMissile)
