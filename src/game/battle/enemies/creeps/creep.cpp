#include "game/battle/enemies/creeps/creep.h"

#include "game/battle/enemies/attack.h"
#include "game/battle/projectiles/aiming.h"
#include "game/core/in_game_sound.h"
#include "platform/animation/animator.h"
#include "platform/base/random.h"

namespace {

constexpr float chargeTime = 0.5f;        // s of warning before the shot
constexpr float slowBulletSpeed = 12;     // units/s; up to this speed the slow bullet prefab is used
constexpr float lean = 4, maxLean = 20;   // degrees per unit/s of sideways speed; maximum
constexpr float leanSpeed = 150;          // degrees/s
constexpr AnimationOptions diving{.index = 1, .looping = true};

}   // namespace

// Leans into sideways movement, so that it seems to fly rather than slide.
void Creep::Update() {
    BaseEnemy::Update();
    if (Time::Delta() <= 0 || !Body()) return;
    float speed = (GetNode()->WorldPosition().x - lastPosition.x) / Time::Delta();
    lastPosition = GetNode()->WorldPosition();
    float targetLean = std::clamp(speed * lean, -maxLean, maxLean);
    Body()->SetLocalRotation(MoveTowards(Body()->LocalRotation(), targetLean, leanSpeed * Time::Delta()));
}

void Creep::Action(ActionType action) {
    if (action == ActionType::Dive) PlayAnimationState(AnimatorState::Action, diving);
}

void Creep::ActionEnd(ActionType action) {
    BaseEnemy::ActionEnd(action);
    if (action == ActionType::Dive) PlayAnimationState(AnimatorState::Idle);
}

void Creep::Die(bool killed) {
    ArmedEnemy::Die(killed);
    SetAttacking(false);
    if (killed) ReportKill("creep");
}

Coroutine Creep::ShootStraight() {
    SetAttacking(true);
    co_await ChargeShot();
    FireShot({0, -1}, bulletSpeed);
    SetAttacking(false);
}

Coroutine Creep::ShootAimed() {
    SetAttacking(true);
    Bob(false, false);
    co_await FaceShip();
    co_await ChargeShot();
    FireShot(-GetNode()->Up(), bulletSpeed * aimShootSpeedMultiply);
    TurnBack();
    SetAttacking(false);
}

Coroutine Creep::ChargeShot() {
    ShowCharge(true);
    InGameSound::Instance()->EnemyCharge();
    co_await Seconds{chargeTime};
    ShowCharge(false);
    InGameSound::Instance()->EnemyShoot();
}

// The common bullet has a rounder look for low speeds. Any other is fired as the prefab names it.
void Creep::FireShot(Vec2 direction, float speed) {
    const bool isSlow = bulletName == "EnemyBullet" && bulletSpeed <= slowBulletSpeed;
    const Node* muzzle = charging ? static_cast<Node*>(charging) : GetNode();
    FireBullet(isSlow ? BulletName("EnemyBulletSlow") : bulletName, muzzle->WorldPosition(), direction, speed);
}

void Creep::SetAttacking(bool value) {
    if (auto* attack = GetNode()->Get<Attack>()) attack->attacking = value;
}

COMPONENT(Creep)
