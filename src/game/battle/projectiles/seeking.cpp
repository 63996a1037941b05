#include "game/battle/projectiles/seeking.h"

#include "game/battle/enemies/dummy_target.h"
#include "game/battle/modes/game_controller.h"
#include "game/data/static.h"

constexpr float nearEnough = 1;     // units, within which it doesn't steer any more
constexpr float snap = 1;           // degrees, below which it takes the whole turn at once
constexpr float coastingTime = 5;   // s

void Seeking::TargetSeeking(Node* target, Flight flight) {
    this->target = target;
    Start(TargetSeek(flight));
}

void Seeking::Cancel() {
    isSeeking = stopSeeking = false;
    StopRoutines();
}

void Seeking::CalculateSinCos(float turnRate) {
    Vec2 turn = FromAngle(turnRate * Time::step);
    cos = turn.x;
    sin = turn.y;
}

Vec2 Seeking::CalculateNewDirection(Node* target) const {
    Vec2 way = target->Position() - GetNode()->Position();
    if (way.Length() <= nearEnough) return moveDirection;
    way = way.Normalized();
    if (std::abs(ShortWay(way.Angle() - moveDirection.Angle())) < snap) return way;
    float side = Static::AngleDir(moveDirection, way) > 0 ? -sin : sin;
    Vec2 heading{moveDirection.x * cos - moveDirection.y * side, moveDirection.x * side + moveDirection.y * cos};
    return heading.Normalized();
}

void Seeking::Advance(float time, bool faceMotion) {
    if (faceMotion) GetNode()->SetRotation(moveDirection.Angle());
    GetNode()->SetPosition(GetNode()->Position() + moveDirection * speed * time);
}

Routine Seeking::TargetSeek(Flight flight) {
    isSeeking = true;
    stopSeeking = false;
    CalculateSinCos(flight.turnRate);
    speed = flight.speed;
    Vec2 first = flight.direction == Vec2{} ? target->Position() - GetNode()->Position() : flight.direction;
    moveDirection = first.Normalized();

    while (target && target->IsLive() && !stopSeeking) {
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
        Start(StopSeeking());
    }
}

Routine Seeking::StopSeeking() {
    for (float left = coastingTime; left > 0; left -= Time::step) {
        Advance(Time::step, false);
        co_await NextStep{};
    }
}

// Straight on for a second, then towards the fallback target.
Routine Seeking::MoveOut(Flight flight) {
    for (float left = 1; left > 0; left -= Time::step) {
        Advance(Time::step, false);
        co_await NextStep{};
    }
    TargetSeeking(DummyTarget::Instance()->GetNode(), {flight.turnRate, speed, moveDirection, flight.faceMotion});
}

COMPONENT(Seeking)
