/*
 * Moves a homing shot from a coroutine, once per physics step: turn the heading, advance, wait.
 * When the target is lost, TargetSeek either restarts itself on the nearest enemy or hands over to
 * StopSeeking, which coasts along the last heading for a limited time. The heading and speed live
 * in the component, so they carry over from one stage to the next.
 */
#include "game/battle/projectiles/seeking.h"

#include "game/battle/enemies/dummy_target.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/projectiles/trajectory.h"

constexpr float coastingTime = 5;   // s

void Seeking::TargetSeeking(Node* target, Flight flight) {
    // Starting doesn't stop an earlier coroutine; without Cancel, two of them would move the node
    // in each step.
    this->target = target;
    StartCoroutine(TargetSeek(flight));
}

void Seeking::Cancel() {
    isSeeking = stopSeeking = false;
    StopCoroutines();
}

Vec2 Seeking::CalculateNewDirection(Node* target) const {
    return SteerTowards(moveDirection, target->WorldPosition() - GetNode()->WorldPosition(), turnPerStep);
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
    // With a zero direction the target is dereferenced here, so it must exist.
    Vec2 first = flight.direction == Vec2{} ? target->WorldPosition() - GetNode()->WorldPosition() : flight.direction;
    moveDirection = first.Normalized();

    // A deactivated target counts as lost. ChangeTarget takes effect at the next pass, because
    // `target` is read afresh each time.
    while (target && target->IsActiveInHierarchy() && !stopSeeking) {
        moveDirection = CalculateNewDirection(target);
        Advance(Time::step, flight.faceMotion);
        // The default `maxSpeed` of 0 keeps the speed constant.
        if (flight.maxSpeed > speed) speed += flight.acceleration * Time::step;
        co_await NextStep{};
        if (!isSeeking) co_return;
    }
    Node* next = stopSeeking ? nullptr : GameController::Instance()->EnemyNearestToObject(GetNode());
    if (next) {
        // Passing the current speed and heading avoids a jump at the switch. Acceleration isn't
        // passed on, so the shot keeps the speed it has reached.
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
