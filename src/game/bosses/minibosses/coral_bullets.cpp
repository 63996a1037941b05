#include "game/bosses/minibosses/coral_bullets.h"

#include "game/battle/modes/game_controller.h"
#include "game/battle/projectiles/aiming.h"
#include "game/core/in_game_sound.h"
#include "platform/base/random.h"

namespace {

constexpr float bubbleBraking = 0.15f;   // of its first speed, per second
constexpr float bubbleLifetime = 4;      // s
constexpr int eggBullets = 8;

// `value`, off by a random whole percentage.
float Vary(float value, int percent) {
    return value * (1 + static_cast<float>(Random::gameplay.Int(-percent, percent)) / 100);
}

}   // namespace

void CoralBullet::OnBecameInvisible() {
    if (GetNode()->IsActiveInHierarchy()) GameController::Instance()->RemoveEnemyBullet(this);
}

void BubbleBullet::Setup(Vec2 direction, float speed, float damage) {
    Bullet::Setup(direction, speed, damage);
    GetNode()->SetLocalScale(firstScale);
    speedBigger = Vary(2, 50);
    maxScale = Vary(1.6f, 20);
    braking = this->direction * bubbleBraking * Time::step;
    age = 0;
}

void BubbleBullet::FixedUpdate() {
    direction = direction - braking;
    Bullet::FixedUpdate();
    const Vec2 scale = GetNode()->LocalScale();
    if (scale.x < maxScale) GetNode()->SetLocalScale(scale + Vec2{1, 1} * speedBigger * Time::step);
    age += Time::step;
    if (age >= bubbleLifetime) HitEnemy(nullptr);
}

Coroutine EggBullet::Burst(float delay, float bulletSpeed) {
    co_await Seconds{delay};
    ShowExplosion(1);
    InGameSound::Instance()->MiniBossShootMedium();
    const Vec2 position = GetNode()->WorldPosition();
    const float firstAngle = (Vec2{0, 1} - position.Normalized()).Angle();
    for (int bullet = 0; bullet < eggBullets; ++bullet)
        FireBullet(bulletEgg, position, FromAngle(firstAngle + 360.0f * static_cast<float>(bullet) / eggBullets),
                   bulletSpeed);
    GameController::Instance()->RemoveEnemyBullet(this);
}

COMPONENT(CoralBullet)
COMPONENT(BubbleBullet)
COMPONENT(EggBullet)
