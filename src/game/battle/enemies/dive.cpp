#include "game/battle/enemies/dive.h"

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/core/in_game_sound.h"
#include "game/data/static.h"
#include "platform/base/random.h"

namespace {

constexpr Vec2 aboveScreen{0, 11};            // re-entry point after leaving the bottom of the screen
constexpr float returnTime = 0.25f;           // s per unit of the flight back
constexpr float minSteerDistance = 1.4142f;   // units; stops steering when closer to the ship than this
constexpr float aimTolerance = 5;             // degrees

Node& Ship() { return *GameController::Instance()->ShipTransform(); }

Vec2 ClampToPlayArea(Vec2 point) {
    return {std::clamp(point.x, Static::MinX(), Static::MaxX()), std::clamp(point.y, Static::MinY(), Static::MaxY())};
}

Vec2 QuadraticBezier(Vec2 from, Vec2 control, Vec2 to, float t) {
    return Mix(Mix(from, control, t), Mix(control, to, t), t);
}

}   // namespace

void Dive::SetDiveStat(float initialSpeed, float diveTurnRate, float acceleration) {
    this->initialSpeed = initialSpeed;
    this->diveTurnRate = diveTurnRate;
    this->acceleration = acceleration;
    maxSpeed = 1.5f * initialSpeed;
}

void Dive::Enabled() { isDiving = lastDive = false; }

void Dive::Disabled() {
    StopRoutines();
    if (isDiving) EndDive();
}

void Dive::Action(const Order& order) {
    if (!IsLive()) return;
    lastDive = false;
    baseEnemy->Action(ActionType::Dive);
    switch (order.dive) {
        case BehaviorType::Dive:
        case BehaviorType::SDive:
        case BehaviorType::ODive: Start(SeekingDive()); break;
        case BehaviorType::MassDive: Start(RetreatDive()); break;
        case BehaviorType::DragonFlyDive: Start(DragonFlyDive()); break;
        case BehaviorType::TrainDive:
        case BehaviorType::StickDive: Start(PathDive(order)); break;
        default: break;
    }
}

void Dive::SpecialAction() {
    lastDive = true;
    Start(LastDive());
}

Routine Dive::LastDive() {
    baseEnemy->isDoingSomething = false;
    co_await Until{[this] { return baseEnemy->isFree(); }};
    baseEnemy->Action(ActionType::Dive);
    co_await SeekingDive();
}

void Dive::LeavePlace() {
    isDiving = true;
    Node* node = GetNode();
    positionInFormation = node->Place();
    parent = node->Parent();
    node->SetParent(nullptr);
}

void Dive::BackInFormation() {
    GetNode()->SetParent(parent);
    GetNode()->SetTurn(0);
}

void Dive::EndDive() {
    isDiving = false;
    baseEnemy->ActionEnd(ActionType::Dive);
}

// Falls towards the ship, steering a little, and comes back from above.
Routine Dive::SeekingDive() {
    co_await DivePrepair();
    Node* node = GetNode();
    Ref<Node> ship = &Ship();
    bool steering = true;
    while (node->Position().y >= Static::MinY() - 1) {
        steering =
            steering && ship && ship->IsLive() && Distance(ship->Position(), node->Position()) > minSteerDistance;
        if (steering) TurnTowards(ship->Position());
        Fall(Time::step);
        co_await NextStep{};
    }
    if (lastDive) {
        GameController::Instance()->RemoveEnemy(baseEnemy, false, true);
        co_return;
    }
    node->SetPosition(aboveScreen);
    BackInFormation();
    co_await MovePlaceTo(node, positionInFormation, returnTime * Distance(node->Place(), positionInFormation));
    EndDive();
}

// Falls past the ship, brakes at the edge of the screen and climbs back.
Routine Dive::RetreatDive() {
    co_await DivePrepair();
    float distanceToEdge = Random::rules.Whole(5, 15) / 10.0f;
    float side = Static::MaxX() + 1 + Random::rules.Fraction();
    float floor = Static::MinY() + distanceToEdge + Random::rules.Fraction();
    Node* node = GetNode();
    for (;;) {
        Fall(Time::step);
        if (node->Position().y < floor || std::abs(node->Position().x) > side) break;
        co_await NextStep{};
    }

    Vec2 velocity = moveDirection;
    float brakeTime = distanceToEdge / std::abs(velocity.y);
    for (float time = 0; time < brakeTime; time += Time::Delta()) {
        node->SetPosition(node->Position() + moveDirection * Time::step);
        moveDirection = velocity * (1 - time / brakeTime);
        co_await NextFrame{};
    }
    co_await Seconds{0.05f};

    Vec2 above{node->Position().x, positionInFormation.y + 3};
    node->SetParent(parent);
    Vec2 start = node->Place();
    int steps = static_cast<int>((positionInFormation.y - start.y) / initialSpeed / Time::step);
    for (int step = 1; step <= steps; ++step) {
        node->SetPlace(QuadraticBezier(start, above, positionInFormation, static_cast<float>(step) / steps));
        co_await NextStep{};
    }
    node->SetPlace(positionInFormation);
    node->SetTurn(0);
    EndDive();
}

// A hop out of the formation and back down through its height, drifting towards the ship.
Routine Dive::DivePrepair() {
    InGameSound::Instance()->EnemyDive();
    LeavePlace();
    Vec2 ship = Ship().Position();
    moveDirection = {(ship.x - GetNode()->Position().x) / CalculateTotalTimeToTarget(ship), initialSpeed};
    float turnTime = 2 * initialSpeed / acceleration;
    for (float time = 0; time < turnTime; time += Time::Delta()) {
        Fall(Time::Delta());
        co_await NextFrame{};
    }
}

// Time to rise to the top of the hop and fall to the destination's height.
float Dive::CalculateTotalTimeToTarget(Vec2 destination) const {
    float rise = initialSpeed / acceleration;
    float height = std::abs(GetNode()->Position().y - destination.y) + rise * 0.5f * acceleration * rise;
    return rise + std::sqrt(2 * height / acceleration);
}

void Dive::Fall(float seconds) {
    GetNode()->SetPosition(GetNode()->Position() + moveDirection * seconds);
    moveDirection.y -= acceleration * seconds;
}

// The larger the heading error, the faster it turns.
void Dive::TurnTowards(Vec2 target) {
    Vec2 toTarget = target - GetNode()->Position();
    float angle = std::abs(ShortWay(toTarget.Angle() - moveDirection.Angle()));
    if (angle <= aimTolerance || toTarget == Vec2{} || moveDirection == Vec2{}) return;
    float side = toTarget.x < 0 ? -1 : 1;
    moveDirection = moveDirection.Turned(side * std::max(angle, diveTurnRate) * Time::step);
}

// Darts about the ship like a dragonfly.
Routine Dive::DragonFlyDive() {
    InGameSound::Instance()->EnemyDive();
    LeavePlace();
    Node* node = GetNode();
    bool toPlayer = Random::rules.Chance(0.4f);
    for (int left = Random::rules.Whole(4, 7); left > 0; --left) {
        Vec2 destination = ChooseDart(toPlayer);
        co_await MoveTo(node, destination, Pace::Speed(maxSpeed), {.ease = Ease::Linear});
        bool keepChasingPlayer = toPlayer && Random::rules.Chance(0.3f);
        float rest = Random::rules.Chance(0.6f) ? 0.1f : Random::rules.Whole(3, 6) / 10.0f;
        co_await Seconds{rest};
        toPlayer = keepChasingPlayer || Random::rules.Chance(0.4f);
    }
    BackInFormation();
    co_await MovePlaceTo(node, positionInFormation, Pace::Speed(maxSpeed));
    EndDive();
}

Vec2 Dive::ChooseDart(bool toPlayer) const {
    Vec2 from = GetNode()->Position(), toTarget = Ship().Position() - from, direction = toTarget.Normalized();
    if (!toPlayer) {
        float angle = static_cast<float>(Random::rules.Whole(20, 36));
        if (Random::rules.Chance(0.5f)) angle = -angle;
        return ClampToPlayArea(from + direction.Turned(angle) * (Random::rules.Whole(25, 45) / 10.0f));
    }
    float distance = toTarget.Length(), near = 1.5f;
    if (distance > near && Random::rules.Chance(0.5f)) return from + direction * (distance - near);
    return ClampToPlayArea(from + direction * (distance + near));
}

// Follows a path shared by the group: in single file (train) or all together (stick).
Routine Dive::PathDive(Order order) {
    isDiving = true;
    co_await Seconds{order.delay};
    LeavePlace();
    Node* node = GetNode();
    if (order.dive == BehaviorType::TrainDive && order.shootWhileDiving) {
        float length = 0;
        for (size_t index = 1; index < order.path.size() / 2; ++index) {
            length += Distance(order.path[index - 1], order.path[index]);
        }
        Start(ShootWhileDive(length / initialSpeed - 0.5f));
    }
    co_await MoveAlong(node, order.path, Pace::Speed(initialSpeed), {}, {.ease = Ease::Linear});
    BackInFormation();
    co_await MovePlaceTo(node, positionInFormation, Pace::Speed(initialSpeed), {.ease = Ease::Linear});
    EndDive();
}

// One shot before the path's midpoint and one after.
Routine Dive::ShootWhileDive(float approximationDelay) {
    float first = approximationDelay * Random::rules.Whole(30, 56) / 100;
    co_await Seconds{first};
    baseEnemy->Action(ActionType::Shoot);
    float second = approximationDelay * Random::rules.Whole(65, 85) / 100;
    co_await Seconds{approximationDelay + 0.5f - first + second};
    baseEnemy->Action(ActionType::Shoot);
}

COMPONENT(Dive)
