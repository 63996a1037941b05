/*
 * An ice shot climbs until it hits an enemy or uses up its range, then bursts into a ring of
 * fragments that slow down, drift and melt. The homing shards don't come from that burst: they are
 * launched on their own, and a coroutine slows each one, turns it towards an enemy and speeds it
 * up again. That coroutine only sets speed and direction, while the physics step does the moving.
 * Shots and fragments go back to the pool once spent, so a launch has to set their state anew.
 */
#include "game/battle/player/ships/cryo_ice.h"

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/area_damage.h"
#include "game/battle/projectiles/trajectory.h"
#include "game/core/in_game_sound.h"
#include "game/data/static.h"
#include "platform/graphics/sprite.h"

constexpr float shotRange = 5;                                           // units
constexpr float fragmentShare = 0.3f;                                    // of the shot's damage
constexpr float fragmentSpeed = 5, shardSpeed = 3, driftSpeed = 0.3f;    // units/s
constexpr float drag = 0.96f;                                            // speed kept per physics step
constexpr float armingTime = 0.1f, driftTime = 2.4f, meltTime = 0.45f;   // s, a fragment's life
constexpr float shardTurnRate = 540;                                     // degrees/s
constexpr float shardSnapAngle = 5;                                      // degrees
constexpr float minAimDistance = 1;                                      // units

// The ice shot

void CryoIce::Setup(Vec2 direction, float speed, float damage) {
    Bullet::Setup(direction, speed / 2, damage);
    moveDistance = shotRange;
}

void CryoIce::FixedUpdate() {
    Bullet::FixedUpdate();
    moveDistance -= direction.y;
    // The screen check comes first, so a shot that leaves at the top goes back without a burst and
    // isn't returned twice in one step.
    if (GetNode()->WorldPosition().y > Static::MaxY() + 1) Pooling::Instance().ReturnBullet(this);
    else if (moveDistance <= 0) Scatter();
}

// The enemy applies the damage as well, so a direct hit counts twice.
void CryoIce::HitEnemy(BaseEnemy* enemy) {
    if (enemy) enemy->TakeDamage(damage);
    Scatter();
}

void CryoIce::Scatter() {
    if (auto* sound = InGameSound::Instance()) sound->CryOSpawnHomingIce();
    ShowExplosion(1);
    // Eight fragments are 45 degrees apart and six are 60. The random start turns the whole ring
    // by up to one gap.
    float step = 360 / static_cast<float>(scatterCount), angle = 90 + Random::gameplay.Float(0, step);
    for (int count = 0; count < scatterCount; ++count, angle += step) {
        Flare::Spawn<CryoIceFragment>(fragment, GetNode()->WorldPosition())
            ->Launch(damage * fragmentShare, FromAngle(angle));
    }
    // This comes last because the loop still reads the shot's position and damage.
    Pooling::Instance().ReturnBullet(this);
}

// Fragments

void CryoIceFragment::Launch(float damage, Vec2 direction) {
    Setup(damage);
    Head(direction);
    speed = fragmentSpeed;
    StartCoroutine(Disappear());
}

Coroutine CryoIceFragment::Disappear() {
    // Fragments start at the burst, often on top of an enemy, and could strike it at once if the
    // collider were on.
    boxCollider->SetEnabled(false);
    co_await Seconds(armingTime);
    boxCollider->SetEnabled(true);
    co_await Seconds(driftTime);
    // The collider stays on, so a melting fragment can still hit.
    co_await TweenAlpha(spr, 0, meltTime, {.ease = Ease::Linear});
    Pooling::Instance().ReturnFlare(this);
}

void CryoIceFragment::FixedUpdate() {
    Advance(direction * speed);
    // From 5 units/s it takes 69 steps to drop below 0.3; after that the speed stays constant.
    if (speed > driftSpeed) speed *= drag;
}

void CryoIceFragment::OnContactBegin(const Contact& contact) {
    Strike(*contact.other);
    FlareExplode();
}

// Homing shards

void CryOHomingIce::Launch(const Flight& flight) {
    Setup(flight.damage);
    Head(flight.direction);
    StartCoroutine(Fly(flight));
}

Coroutine CryOHomingIce::Fly(Flight flight) {
    // From 3 units/s this lasts 57 steps. The shard then creeps on at just under 0.3 while it
    // aims.
    for (speed = shardSpeed; speed > driftSpeed; speed *= drag) co_await NextStep{};
    co_await Aim();
    for (; speed < flight.maxSpeed; speed += flight.acceleration * Time::step) co_await NextStep{};
}

// Takes one full turn at most.
Coroutine CryOHomingIce::Aim() {
    Ref<Node> target = GameController::Instance()->EnemyNearestToObject(GetNode());
    // 360 / 540 allows about 0.67 s. If there is no target, or it is lost, the shard keeps its
    // heading and Fly goes on to accelerate it.
    for (float left = 360 / shardTurnRate; target && left >= 0; left -= Time::step) {
        Vec2 toTarget = target->WorldPosition() - GetNode()->WorldPosition();
        if (toTarget.Length() <= minAimDistance) co_return;
        Head(TurnTowards(direction, toTarget, shardTurnRate * Time::step));
        // The difference is wrapped because headings of 179 and -179 degrees are 358 apart as
        // numbers but only 2 as directions.
        if (std::abs(WrapAngle(toTarget.Angle() - direction.Angle())) <= shardSnapAngle)
            co_return Head(toTarget.Normalized());
        co_await NextStep{};
    }
}

void CryOHomingIce::OnContactBegin(const Contact& contact) {
    // Touching something that takes no damage doesn't end the flight, whereas a fragment explodes
    // on any contact.
    if (DamageEnemy(*contact.other, damage)) FlareExplode();
}

COMPONENT(CryoIce)
COMPONENT(CryoIceFragment)
COMPONENT(CryOHomingIce)
