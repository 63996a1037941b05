#include "game/battle/enemies/elites/voodoo_bullets.h"

#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/slow_zone.h"
#include "game/core/in_game_sound.h"
#include "platform/scene/tween.h"

namespace {

constexpr float scatterSpeed = 4;                           // units/s
constexpr float scatterBraking = 5;                         // units/s²
constexpr float scatterSpin = 360;                          // degrees/s
constexpr float stopTime = 0.25f;                           // s
constexpr float dartAcceleration = 32;                      // units/s²
constexpr float minDartSpeed = 2, maxDartSpeed = 500;       // units/s
constexpr float warningLength = 11, warningWidth = 0.35f;   // units
constexpr float warningTime = 0.75f;                        // s, about the time that the dart takes for that length

}   // namespace

// Sets the displacement of each physics step, which Bullet applies.
Coroutine VoodooBullet2::Fly(Vec2 heading, float delay) {
    Node* node = GetNode();
    isLockedOn = false;
    pathWarning->GetNode()->SetActive(false);
    for (float speed = scatterSpeed; speed > 0; speed -= scatterBraking * Time::step) {
        direction = heading * speed * Time::step;
        node->SetLocalRotation(node->LocalRotation() + scatterSpin * Time::step);
        co_await NextStep{};
    }
    direction = {};
    co_await Seconds{stopTime + delay};

    isLockedOn = true;
    InGameSound::Instance()->EnemyShoot();
    const Vec2 toShip = GameController::ShipPosition() - node->WorldPosition();
    if (toShip != Vec2{}) heading = toShip.Normalized();
    pathWarning->Warn(node->WorldPosition(), node->WorldPosition() + heading * warningLength, warningWidth,
                      warningTime);
    for (float speed = minDartSpeed;; speed = MoveTowards(speed, maxDartSpeed, dartAcceleration * Time::step)) {
        direction = heading * speed * Time::step;
        node->SetLocalRotation(node->LocalRotation() + WrapAngle(heading.Angle() - 90 - node->LocalRotation()) / 2);
        co_await NextStep{};
    }
}

void VoodooBullet2::OnBecameInvisible() {
    if (isLockedOn) GetNode()->SetActive(false);   // the pool reclaims it
}

void VoodooBullet::Shoot(Vec2 from, Vec2 target, float speed, float timeSlowZone) {
    GetNode()->SetWorldPosition(from);
    auto land = [this, target, timeSlowZone] {
        CreateSlowZone(target, timeSlowZone, std::exchange(ActShipCollision, nullptr));
        Pooling::Instance().ReturnObject(GetNode());
    };
    TweenWorldPosition(GetNode(), target, TweenDuration::FromSpeed(speed), {.ease = Ease::Linear, .onComplete = land});
}

Node* CreateSlowZone(Vec2 position, float seconds, std::function<void(bool)> onShipContact) {
    Node* zone = Pooling::Instance().SpawnObject("SlowZone", position, true, "Bullets/BossBullet/");
    zone->Get<SlowZone>()->ActShipCollision = std::move(onShipContact);
    Pooling::Instance().ReturnObject(zone, seconds);
    return zone;
}

COMPONENT(VoodooBullet2)
COMPONENT(VoodooBullet)
