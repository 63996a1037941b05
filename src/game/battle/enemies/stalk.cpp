#include "game/battle/enemies/stalk.h"

#include "game/battle/enemies/creeps/stalker.h"
#include "game/battle/modes/game_controller.h"
#include "game/data/static.h"
#include "platform/base/random.h"

namespace {

constexpr float shortest = 2.5f, longest = 4.5f;   // units of a lunge
constexpr float turnSpeed = 360;                   // degrees/s
constexpr float windUp = 0.2f;                     // s, in which the player sees it coming
constexpr float extraBraking = 3;                  // units/s²

}   // namespace

void Stalk::Created() {
    EnemyBehavior::Created();
    stalker = GetNode()->Get<Stalker>();
}

void Stalk::Action(const Order& order) {
    if (order.action == ActionType::Stalk) Start(StalkTarget());
}

Routine Stalk::StalkTarget() {
    stalking = true;
    Node* node = GetNode();
    node->SetParent(nullptr);
    Vec2 toShip = GameController::Instance()->ShipTransform()->Position() - node->Position();
    Vec2 direction = toShip.Normalized();
    float distance = std::clamp(toShip.Length() / 2, shortest, longest);
    float accel = Random::rules.Fraction(accels[0], accels[1]);

    if (stalker) {
        float angle = ShortWay(direction.Angle() + 90 - node->Rotation());
        co_await TurnTo(node, node->Turn() + angle, Pace::Speed(turnSpeed));
        stalker->TriggerAnim(true);
        co_await Seconds{windUp};
    }

    // Two thirds of the way it gains speed.
    float speed = 0;
    float time = std::sqrt(2 * distance * 2 / 3 / accel);
    for (; time > 0; time -= Time::Delta()) {
        Move(direction * speed * Time::Delta());
        speed += accel * Time::Delta();
        co_await NextFrame{};
    }
    if (stalker) stalker->TriggerAnim(false);
    accel += extraBraking;
    for (time = std::sqrt(2 * distance / 3 / accel); time > 0; time -= Time::Delta()) {
        Move(direction * speed * Time::Delta());
        speed -= accel * Time::Delta();
        co_await NextFrame{};
    }
    stalking = false;
}

// Along the edge, when that stands in its way.
void Stalk::Move(Vec2 way) {
    Vec2 place = GetNode()->Position() + way;
    GetNode()->SetPosition(
        {std::clamp(place.x, Static::MinX(), Static::MaxX()), std::clamp(place.y, Static::MinY(), Static::MaxY())});
}

COMPONENT(Stalk)
