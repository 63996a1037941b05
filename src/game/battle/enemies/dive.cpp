#include "game/battle/enemies/dive.h"

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/core/in_game_sound.h"
#include "game/data/static.h"
#include "platform/base/random.h"

namespace {

constexpr Vec2 aboveScreen{0, 11};      // where those come back that fell out below
constexpr float returnTime = 0.25f;     // s for each unit of the way back from there
constexpr float steersFrom = 1.4142f;   // units from the ship; nearer ones fall on as they are
constexpr float leastTurn = 5;          // degrees by which it may miss

Node& Ship() { return *GameController::Instance()->ShipTransform(); }

Vec2 InPlayArea(Vec2 point) {
    return {std::clamp(point.x, Static::MinX(), Static::MaxX()), std::clamp(point.y, Static::MinY(), Static::MaxY())};
}

Vec2 OnCurve(Vec2 from, Vec2 by, Vec2 to, float share) { return Mix(Mix(from, by, share), Mix(by, to, share), share); }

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
        steering = steering && ship && ship->IsLive() && Distance(ship->Position(), node->Position()) > steersFrom;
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

    Vec2 speed = moveDirection;
    float brakeTime = distanceToEdge / std::abs(speed.y);
    for (float time = 0; time < brakeTime; time += Time::Delta()) {
        node->SetPosition(node->Position() + moveDirection * Time::step);
        moveDirection = speed * (1 - time / brakeTime);
        co_await NextFrame{};
    }
    co_await Seconds{0.05f};

    Vec2 above{node->Position().x, positionInFormation.y + 3};
    node->SetParent(parent);
    Vec2 start = node->Place();
    int steps = static_cast<int>((positionInFormation.y - start.y) / initialSpeed / Time::step);
    for (int step = 1; step <= steps; ++step) {
        node->SetPlace(OnCurve(start, above, positionInFormation, static_cast<float>(step) / steps));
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

// To the top of the hop and down to the destination's height.
float Dive::CalculateTotalTimeToTarget(Vec2 destination) const {
    float rise = initialSpeed / acceleration;
    float height = std::abs(GetNode()->Position().y - destination.y) + rise * 0.5f * acceleration * rise;
    return rise + std::sqrt(2 * height / acceleration);
}

void Dive::Fall(float seconds) {
    GetNode()->SetPosition(GetNode()->Position() + moveDirection * seconds);
    moveDirection.y -= acceleration * seconds;
}

// The further it is off, the faster it turns.
void Dive::TurnTowards(Vec2 target) {
    Vec2 way = target - GetNode()->Position();
    float angle = std::abs(ShortWay(way.Angle() - moveDirection.Angle()));
    if (angle <= leastTurn || way == Vec2{} || moveDirection == Vec2{}) return;
    float side = way.x < 0 ? -1 : 1;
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
    Vec2 from = GetNode()->Position(), way = Ship().Position() - from, direction = way.Normalized();
    if (!toPlayer) {
        float angle = static_cast<float>(Random::rules.Whole(20, 36));
        if (Random::rules.Chance(0.5f)) angle = -angle;
        return InPlayArea(from + direction.Turned(angle) * (Random::rules.Whole(25, 45) / 10.0f));
    }
    float distance = way.Length(), near = 1.5f;
    if (distance > near && Random::rules.Chance(0.5f)) return from + direction * (distance - near);
    return InPlayArea(from + direction * (distance + near));
}

// Along a path that the whole wave follows: one behind the other as a train, or all at once as a stick.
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

// One shot on the way to the middle of the path, one behind it.
Routine Dive::ShootWhileDive(float approximationDelay) {
    float first = approximationDelay * Random::rules.Whole(30, 56) / 100;
    co_await Seconds{first};
    baseEnemy->Action(ActionType::Shoot);
    float second = approximationDelay * Random::rules.Whole(65, 85) / 100;
    co_await Seconds{approximationDelay + 0.5f - first + second};
    baseEnemy->Action(ActionType::Shoot);
}

COMPONENT(Dive)
