/*
 * Carries out the dive commands of a formation enemy. Action announces the dive to the BaseEnemy
 * and starts the coroutine for the ordered kind. LeaveFormation saves the slot and detaches the
 * node; the coroutine later brings it back to that slot and finishes with EndDive. SpecialAction
 * instead runs a seeking dive with no return, which ends in removal below the screen. SetDiveStat
 * must supply a positive speed and acceleration before any dive, since both are used as divisors.
 */
#include "game/battle/enemies/dive.h"

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/core/in_game_sound.h"
#include "game/data/levels/bezier_curve.h"
#include "game/data/static.h"
#include "platform/base/random.h"
#include "platform/graphics/camera.h"

namespace {

constexpr Vec2 aboveScreen{0, 11};            // re-entry point after leaving the bottom of the screen
constexpr float returnTime = 0.25f;           // s per unit of the flight back
constexpr float minSteerDistance = 1.4142f;   // units; stops steering when closer to the ship than this
constexpr float aimTolerance = 5;             // degrees

Node& Ship() { return *GameController::Instance()->ShipTransform(); }

}   // namespace

void Dive::SetDiveStat(float initialSpeed, float diveTurnRate, float acceleration) {
    this->initialSpeed = initialSpeed;
    this->diveTurnRate = diveTurnRate;
    this->acceleration = acceleration;
    maxSpeed = 1.5f * initialSpeed;
}

void Dive::OnEnable() { isDiving = lastDive = false; }

void Dive::OnDisable() {
    StopCoroutines();
    // A stopped coroutine never reaches its own EndDive, so ActionEnd is sent from here to match
    // the Action that began the dive.
    if (isDiving) EndDive();
}

void Dive::Action(const EnemyCommand& order) {
    if (!IsActiveAndEnabled()) return;
    lastDive = false;
    baseEnemy->Action(ActionType::Dive);
    switch (order.dive) {
        case BehaviorType::Dive:
        case BehaviorType::SDive:
        case BehaviorType::ODive: StartCoroutine(SeekingDive()); break;
        case BehaviorType::MassDive: StartCoroutine(RetreatDive()); break;
        case BehaviorType::DragonFlyDive: StartCoroutine(DragonFlyDive()); break;
        case BehaviorType::TrainDive:
        case BehaviorType::StickDive: StartCoroutine(PathDive(order)); break;
        default: break;
    }
}

void Dive::SpecialAction() {
    lastDive = true;
    StartCoroutine(LastDive());
}

Coroutine Dive::LastDive() {
    baseEnemy->isDoingSomething = false;
    co_await Until{[this] { return baseEnemy->isFree(); }};
    baseEnemy->Action(ActionType::Dive);
    co_await SeekingDive();
}

void Dive::LeaveFormation() {
    isDiving = true;
    Node* node = GetNode();
    // The slot must be read before detaching, while it is still relative to the formation.
    positionInFormation = node->LocalPosition();
    parent = node->Parent();
    node->SetParent(nullptr);
}

void Dive::RejoinFormation() {
    GetNode()->SetParent(parent);
    GetNode()->SetLocalRotation(0);
}

void Dive::EndDive() {
    isDiving = false;
    baseEnemy->ActionEnd(ActionType::Dive);
}

// Falls towards the ship, steering a little, and comes back from above.
Coroutine Dive::SeekingDive() {
    co_await DivePrepair();
    Node* node = GetNode();
    Ref<Node> ship = &Ship();
    bool steering = true;
    while (node->WorldPosition().y >= Static::MinY() - 1) {
        // Steering never resumes once lost: after coming within about 1.41 units, or if the ship
        // goes inactive, the enemy just falls on.
        steering = steering && ship && ship->IsActiveInHierarchy() &&
                   Distance(ship->WorldPosition(), node->WorldPosition()) > minSteerDistance;
        if (steering) TurnTowards(ship->WorldPosition());
        Fall(Time::step);
        co_await NextStep{};
    }
    if (lastDive) {
        // This path skips EndDive and leaves isDiving set, so a later OnDisable is what sends
        // ActionEnd.
        GameController::Instance()->RemoveEnemy(baseEnemy, false, true);
        co_return;
    }
    node->SetWorldPosition(aboveScreen);
    RejoinFormation();
    co_await TweenLocalPosition(node, positionInFormation,
                                returnTime * Distance(node->LocalPosition(), positionInFormation));
    EndDive();
}

// Falls past the ship, brakes at the edge of the screen and climbs back.
Coroutine Dive::RetreatDive() {
    co_await DivePrepair();
    float distanceToEdge = Random::gameplay.Int(5, 15) / 10.0f;
    float side = Static::MaxX() + 1 + Random::gameplay.Float();
    float floor = Static::MinY() + distanceToEdge + Random::gameplay.Float();
    Node* node = GetNode();
    for (;;) {
        Fall(Time::step);
        if (node->WorldPosition().y < floor || std::abs(node->WorldPosition().x) > side) break;
        co_await NextStep{};
    }

    Vec2 velocity = moveDirection;
    // The fall speed can't be zero here, because the hop ends at about -initialSpeed and Fall only
    // adds to it. With a distance of 1 and a speed of 10, braking takes 0.1 s.
    float brakeTime = distanceToEdge / std::abs(velocity.y);
    for (float time = 0; time < brakeTime; time += Time::Delta()) {
        node->SetWorldPosition(node->WorldPosition() + moveDirection * Time::step);
        moveDirection = velocity * (1 - time / brakeTime);
        co_await NextFrame{};
    }
    co_await Seconds{0.05f};

    // A control point 3 units above the slot makes the curve rise past the slot and settle into it
    // from above.
    Vec2 above{node->WorldPosition().x, positionInFormation.y + 3};
    node->SetParent(parent);
    Vec2 start = node->LocalPosition();
    // Climbing 8 units at 4 units/s takes 2 s, divided into fixed steps. If this gives zero or
    // less, the loop is skipped and the enemy is put straight into its slot.
    int steps = static_cast<int>((positionInFormation.y - start.y) / initialSpeed / Time::step);
    for (int step = 1; step <= steps; ++step) {
        const float t = static_cast<float>(step) / steps;
        node->SetLocalPosition(BezierCurve::CalculateQuadraticBezierPoint(t, start, above, positionInFormation));
        co_await NextStep{};
    }
    node->SetLocalPosition(positionInFormation);
    node->SetLocalRotation(0);
    EndDive();
}

// A hop out of the formation and back down through its height, drifting towards the ship.
Coroutine Dive::DivePrepair() {
    InGameSound::Instance()->EnemyDive();
    LeaveFormation();
    Vec2 ship = Ship().WorldPosition();
    // Without steering, this sideways speed brings it to the ship's present x just as it falls to
    // the ship's height: 3 units in 2 s give 1.5 units/s.
    moveDirection = {(ship.x - GetNode()->WorldPosition().x) / CalculateTotalTimeToTarget(ship), initialSpeed};
    // Time to rise and return to the starting height: speed 4 and acceleration 8 give 1 s, after
    // which it falls at about 4 units/s.
    float turnTime = 2 * initialSpeed / acceleration;
    for (float time = 0; time < turnTime; time += Time::Delta()) {
        Fall(Time::Delta());
        co_await NextFrame{};
    }
}

// Time to rise to the top of the hop and fall to the destination's height.
float Dive::CalculateTotalTimeToTarget(Vec2 destination) const {
    // With speed 4, acceleration 8 and a destination 8 units below, it rises 1 unit in 0.5 s, then
    // falls 9 units in sqrt(18 / 8) = 1.5 s, so 2 s in all.
    float rise = initialSpeed / acceleration;
    float height = std::abs(GetNode()->WorldPosition().y - destination.y) + rise * 0.5f * acceleration * rise;
    return rise + std::sqrt(2 * height / acceleration);
}

void Dive::Fall(float seconds) {
    GetNode()->SetWorldPosition(GetNode()->WorldPosition() + moveDirection * seconds);
    moveDirection.y -= acceleration * seconds;
}

// The larger the heading error, the faster it turns.
void Dive::TurnTowards(Vec2 target) {
    Vec2 toTarget = target - GetNode()->WorldPosition();
    float angle = std::abs(WrapAngle(toTarget.Angle() - moveDirection.Angle()));
    if (angle <= aimTolerance || toTarget == Vec2{} || moveDirection == Vec2{}) return;
    // The side depends only on the target's x, which suits an enemy heading down. With
    // diveTurnRate 30, an error of 40 degrees turns at 40 degrees/s and an error of 10 at 30.
    float side = toTarget.x < 0 ? -1 : 1;
    moveDirection = moveDirection.Rotated(side * std::max(angle, diveTurnRate) * Time::step);
}

// Darts about the ship like a dragonfly.
Coroutine Dive::DragonFlyDive() {
    InGameSound::Instance()->EnemyDive();
    LeaveFormation();
    Node* node = GetNode();
    bool toPlayer = Random::gameplay.Chance(0.4f);
    for (int left = Random::gameplay.Int(4, 7); left > 0; --left) {
        Vec2 destination = ChooseDartTarget(toPlayer);
        co_await TweenWorldPosition(node, destination, TweenDuration::FromSpeed(maxSpeed), {.ease = Ease::Linear});
        bool keepChasingPlayer = toPlayer && Random::gameplay.Chance(0.3f);
        float rest = Random::gameplay.Chance(0.6f) ? 0.1f : Random::gameplay.Int(3, 6) / 10.0f;
        co_await Seconds{rest};
        // After a dart at the ship, the chance of another is 0.3 + 0.7 * 0.4 = 0.58; after a
        // sideways one it is 0.4.
        toPlayer = keepChasingPlayer || Random::gameplay.Chance(0.4f);
    }
    RejoinFormation();
    co_await TweenLocalPosition(node, positionInFormation, TweenDuration::FromSpeed(maxSpeed));
    EndDive();
}

Vec2 Dive::ChooseDartTarget(bool toPlayer) const {
    Vec2 from = GetNode()->WorldPosition(), toTarget = Ship().WorldPosition() - from, direction = toTarget.Normalized();
    if (!toPlayer) {
        float angle = static_cast<float>(Random::gameplay.Int(20, 36));
        if (Random::gameplay.Chance(0.5f)) angle = -angle;
        return Camera::PlayArea().ClosestPoint(from +
                                               direction.Rotated(angle) * (Random::gameplay.Int(25, 45) / 10.0f));
    }
    float distance = toTarget.Length(), near = 1.5f;
    // With the ship 6 units away, the dart covers 4.5 units or overshoots to 7.5. At 1.5 units or
    // less it must overshoot, since stopping short would mean standing still or backing away.
    if (distance > near && Random::gameplay.Chance(0.5f)) return from + direction * (distance - near);
    return Camera::PlayArea().ClosestPoint(from + direction * (distance + near));
}

// Follows a path shared by the group: in single file (train) or all together (stick).
Coroutine Dive::PathDive(EnemyCommand order) {
    // Set before the delay, so that a disable during the wait still reaches EndDive. `order` is a
    // copy because the coroutine outlives the call that started it.
    isDiving = true;
    co_await Seconds{order.delay};
    LeaveFormation();
    Node* node = GetNode();
    if (order.dive == BehaviorType::TrainDive && order.shootWhileDiving) {
        float length = 0;
        // Adds up only the first half of the path: with 10 points, the first 4 segments.
        for (size_t index = 1; index < order.path.size() / 2; ++index) {
            length += Distance(order.path[index - 1], order.path[index]);
        }
        StartCoroutine(ShootWhileDive(length / initialSpeed - 0.5f));
    }
    co_await TweenPath(node, order.path, TweenDuration::FromSpeed(initialSpeed), {}, {.ease = Ease::Linear});
    RejoinFormation();
    co_await TweenLocalPosition(node, positionInFormation, TweenDuration::FromSpeed(initialSpeed),
                                {.ease = Ease::Linear});
    EndDive();
}

// One shot before the path's midpoint and one after.
Coroutine Dive::ShootWhileDive(float approximationDelay) {
    // The delay is the time to the midpoint less 0.5 s. If the midpoint is at 1.5 s, the delay is
    // 1 s: a draw of 40 shoots at 0.4 s, then a draw of 70 waits 1 + 0.5 - 0.4 + 0.7 = 1.8 s and
    // shoots at 2.2 s.
    float first = approximationDelay * Random::gameplay.Int(30, 56) / 100;
    co_await Seconds{first};
    baseEnemy->Action(ActionType::Shoot);
    float second = approximationDelay * Random::gameplay.Int(65, 85) / 100;
    co_await Seconds{approximationDelay + 0.5f - first + second};
    baseEnemy->Action(ActionType::Shoot);
}

COMPONENT(Dive)
