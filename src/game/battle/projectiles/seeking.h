#pragma once

#include "platform/scene/node.h"
#include "platform/scene/time.h"

// Steers a homing shot towards a target at a limited turn rate. When the target dies it switches to the nearest
// on-screen enemy, or flies straight if there is none. Call Cancel before restarting it.
class Seeking : public Component {
public:
    struct Flight {
        float turnRate = 0;       // degrees/s
        float speed = 0;          // units/s
        Vec2 direction = {};      // initial heading; zero means towards the target
        bool faceMotion = true;   // rotates the sprite's +x axis to the heading
        float acceleration = 0;   // units/s², applied only below maxSpeed
        float maxSpeed = 0;
    };
    void TargetSeeking(Node* target, Flight flight);
    void ChangeTarget(Node* target) { this->target = target; }
    void Cancel();

    // Sets the turn rate, in degrees/s.
    void CalculateSinCos(float turnRate) { turnPerStep = turnRate * Time::step; }
    // The heading after one step of steering.
    Vec2 CalculateNewDirection(Node* target) const;

    bool stopSeeking = false;   // set by the owner to fly straight
    Vec2 moveDirection{0, 1};   // unit vector
    float speed = 0;

private:
    Coroutine TargetSeek(Flight flight);
    Coroutine StopSeeking();
    Coroutine MoveOut(Flight flight);
    void Advance(float time, bool faceMotion);

    Ref<Node> target;
    bool isSeeking = false;
    float turnPerStep = 0;   // degrees
    PROPERTIES(Component)
};
