#include "game/battle/enemies/creeps/creep.h"

#include "game/battle/enemies/attack.h"
#include "game/core/in_game_sound.h"
#include "game/services/analytics/analytic_in_game.h"
#include "platform/animation/animator.h"
#include "platform/base/random.h"

namespace {

constexpr float chargeTime = 0.5f;   // s of warning before the shot
constexpr float turnBackTime = 0.2f;
constexpr float slowBulletSpeed = 12;     // units/s; up to this speed the slow bullet prefab is used
constexpr float lean = 4, maxLean = 20;   // degrees per unit/s of sideways speed; maximum
constexpr float leanSpeed = 150;          // degrees/s
constexpr AnimationOptions diving{.index = 1, .looping = true};

}   // namespace

// A random offset keeps neighbours from bobbing in sync.
void Creep::OnCreate() {
    BaseEnemy::OnCreate();
    if (Node* body = Body())
        body->SetLocalPosition(body->LocalPosition() + Vec2{0, Random::cosmetic.Float(-bobOffset, bobOffset)});
}

void Creep::OnBecameVisible() {
    BaseEnemy::OnBecameVisible();
    Bob(true, true);
}

// Leans into sideways movement, so that it seems to fly rather than slide.
void Creep::Update() {
    BaseEnemy::Update();
    if (Time::Delta() <= 0 || !Body()) return;
    float speed = (GetNode()->WorldPosition().x - lastPosition.x) / Time::Delta();
    lastPosition = GetNode()->WorldPosition();
    float targetLean = std::clamp(speed * lean, -maxLean, maxLean);
    Body()->SetLocalRotation(MoveTowards(Body()->LocalRotation(), targetLean, leanSpeed * Time::Delta()));
}

void Creep::OnDisable() {
    if (animator) animator->SetEnabled(false);
    Bob(false, true);
}

void Creep::Action(ActionType action) {
    bulletName = bulletSpeed <= slowBulletSpeed ? "EnemyBulletSlow" : "EnemyBullet";
    if (action == ActionType::Dive) PlayAnimationState(AnimatorState::Action, diving);
}

void Creep::ActionEnd(ActionType action) {
    BaseEnemy::ActionEnd(action);
    if (action == ActionType::Dive) PlayAnimationState(AnimatorState::Idle);
}

void Creep::Die(bool killed) {
    BaseEnemy::Die(killed);
    StopCoroutines();
    SetAttacking(false);
    charging->SetActive(false);
    GetNode()->SetLocalRotation(0);
    if (!killed) return;
    AnalyticInGame::KillEnemy("creep");
    InGameSound::Instance()->EnemyDie();
}

Coroutine Creep::ShootStraight() {
    SetAttacking(true);
    co_await Charge();
    Fire(bulletName, charging->WorldPosition(), {0, -1}, bulletSpeed);
    SetAttacking(false);
}

Coroutine Creep::ShootAimed() {
    SetAttacking(true);
    Bob(false, false);
    co_await FaceShip();
    co_await Charge();
    Fire(bulletName, charging->WorldPosition(), -GetNode()->Up(), bulletSpeed * aimShootSpeedMultiply);
    TurnBack();
    SetAttacking(false);
}

Coroutine Creep::Charge() {
    ShowCharge(true);
    InGameSound::Instance()->EnemyCharge();
    co_await Seconds{chargeTime};
    ShowCharge(false);
    InGameSound::Instance()->EnemyShoot();
}

void Creep::ShowCharge(bool value) {
    charging->SetActive(value);
    if (animator) animator->Trigger(value ? "Charge" : "Shoot");
}

Tween Creep::TurnBack() {
    return TweenLocalRotation(GetNode(), 0, turnBackTime, {.onComplete = [this] { Bob(true, true); }});
}

void Creep::SetAttacking(bool value) {
    if (auto* attack = GetNode()->Get<Attack>()) attack->attacking = value;
}

COMPONENT(Creep)
