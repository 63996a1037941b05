/*
 * On a Stalk order, detaches the enemy and moves it once towards where the ship was at that
 * moment. A Stalker first turns and gives its warning, while others start at once. The lunge is
 * integrated frame by frame, and isFree returns false until it ends.
 */
#include "game/battle/enemies/stalk.h"

#include "game/battle/enemies/creeps/stalker.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/projectiles/aiming.h"
#include "platform/base/random.h"
#include "platform/graphics/camera.h"

namespace {

constexpr float minLunge = 2.5f, maxLunge = 4.5f;   // units
constexpr float turnSpeed = 360;                    // degrees/s
constexpr float windUp = 0.2f;                      // s of warning before the lunge
constexpr float extraBraking = 3;                   // units/s²

}   // namespace

void Stalk::OnCreate() {
    EnemyBehavior::OnCreate();
    stalker = GetNode()->Get<Stalker>();
}

void Stalk::Action(const EnemyCommand& order) {
    if (order.action == ActionType::Stalk) StartCoroutine(StalkTarget());
}

Coroutine Stalk::StalkTarget() {
    stalking = true;
    Node* node = GetNode();
    node->SetParent(nullptr);
    Vec2 toShip = GameController::ShipPosition() - node->WorldPosition();
    Vec2 direction = toShip.Normalized();
    // Half the way to the ship, within limits: 6 units away gives a lunge of 3, 12 units away
    // gives 4.5.
    float distance = std::clamp(toShip.Length() / 2, minLunge, maxLunge);
    float accel = Random::gameplay.Float(accels[0], accels[1]);

    if (stalker) {
        float angle = AngleToFace(*node, direction);
        co_await TweenLocalRotation(node, node->LocalRotation() + angle, TweenDuration::FromSpeed(turnSpeed));
        stalker->TriggerAnim(true);
        co_await Seconds{windUp};
    }

    // Accelerates over two thirds of the distance, then brakes.
    float speed = 0;
    // From s = a * t² / 2. A distance of 3 and an accel of 4 give 1 s, which covers 2 units and
    // reaches 4 units/s.
    float time = std::sqrt(2 * distance * 2 / 3 / accel);
    for (; time > 0; time -= Time::Delta()) {
        Move(direction * speed * Time::Delta());
        speed += accel * Time::Delta();
        co_await NextFrame{};
    }
    if (stalker) stalker->TriggerAnim(false);
    accel += extraBraking;
    // In the same example, braking at 7 units/s² lasts about 0.53 s and leaves little speed.
    for (time = std::sqrt(2 * distance / 3 / accel); time > 0; time -= Time::Delta()) {
        Move(direction * speed * Time::Delta());
        speed -= accel * Time::Delta();
        co_await NextFrame{};
    }
    stalking = false;
}

// Clamped to the play area, so it slides along the edges.
void Stalk::Move(Vec2 delta) {
    GetNode()->SetWorldPosition(Camera::PlayArea().ClosestPoint(GetNode()->WorldPosition() + delta));
}

COMPONENT(Stalk)
