#include "game/battle/projectiles/seeking.h"

#include "game/battle/enemies/dummy_target.h"
#include "game/battle/modes/game_controller.h"
#include "game/data/static.h"

constexpr float minSteerDistance = 1;   // units; no steering closer than this
constexpr float snapAngle = 1;          // degrees; smaller errors snap to the target
constexpr float coastingTime = 5;       // s

void Seeking::TargetSeeking(Node* target, Flight flight) {
    this->target = target;
    StartCoroutine(TargetSeek(flight));
}

void Seeking::Cancel() {
    isSeeking = stopSeeking = false;
    StopCoroutines();
}

void Seeking::CalculateSinCos(float turnRate) {
    Vec2 rotation = FromAngle(turnRate * Time::step);
    cos = rotation.x;
    sin = rotation.y;
}

Vec2 Seeking::CalculateNewDirection(Node* target) const {
    Vec2 toTarget = target->WorldPosition() - GetNode()->WorldPosition();
    if (toTarget.Length() <= minSteerDistance) return moveDirection;
    toTarget = toTarget.Normalized();
    if (std::abs(WrapAngle(toTarget.Angle() - moveDirection.Angle())) < snapAngle) return toTarget;
    float side = Static::AngleDir(moveDirection, toTarget) > 0 ? -sin : sin;
    Vec2 heading{moveDirection.x * cos - moveDirection.y * side, moveDirection.x * side + moveDirection.y * cos};
    return heading.Normalized();
}

void Seeking::Advance(float time, bool faceMotion) {
    if (faceMotion) GetNode()->SetWorldRotation(moveDirection.Angle());
    GetNode()->SetWorldPosition(GetNode()->WorldPosition() + moveDirection * speed * time);
}

Coroutine Seeking::TargetSeek(Flight flight) {
    isSeeking = true;
    stopSeeking = false;
    CalculateSinCos(flight.turnRate);
    speed = flight.speed;
    Vec2 first = flight.direction == Vec2{} ? target->WorldPosition() - GetNode()->WorldPosition() : flight.direction;
    moveDirection = first.Normalized();

    while (target && target->IsActiveInHierarchy() && !stopSeeking) {
        moveDirection = CalculateNewDirection(target);
        Advance(Time::step, flight.faceMotion);
        if (flight.maxSpeed > speed) speed += flight.acceleration * Time::step;
        co_await NextStep{};
        if (!isSeeking) co_return;
    }
    Node* next = stopSeeking ? nullptr : GameController::Instance()->EnemyNearestToObject(GetNode());
    if (next) {
        TargetSeeking(next, {flight.turnRate, speed, moveDirection, flight.faceMotion});
    } else {
        isSeeking = false;
        StartCoroutine(StopSeeking());
    }
}

Coroutine Seeking::StopSeeking() {
    for (float left = coastingTime; left > 0; left -= Time::step) {
        Advance(Time::step, false);
        co_await NextStep{};
    }
}

// Flies straight for a second, then towards the fallback target.
Coroutine Seeking::MoveOut(Flight flight) {
    for (float left = 1; left > 0; left -= Time::step) {
        Advance(Time::step, false);
        co_await NextStep{};
    }
    TargetSeeking(DummyTarget::Instance()->GetNode(), {flight.turnRate, speed, moveDirection, flight.faceMotion});
}

COMPONENT(Seeking)
