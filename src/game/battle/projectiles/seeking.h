#pragma once

#include "platform/scene/node.h"

// Steers a homing shot: turns its heading towards a target by a limited rate. When the target dies it takes the nearest
// enemy on screen, or else flies straight on. Cancel it before it starts again.
class Seeking : public Component {
public:
    struct Flight {
        float turnRate = 0;       // degrees/s
        float speed = 0;          // units/s
        Vec2 direction = {};      // to begin with; none: towards the target
        bool faceMotion = true;   // the drawing's right side looks ahead
        float acceleration = 0;   // units/s², up to a greatest speed, without which there is none
        float maxSpeed = 0;
    };
    void TargetSeeking(Node* target, Flight flight);
    void ChangeTarget(Node* target) { this->target = target; }
    void Cancel();

    // Another rate from now on, in degrees a second.
    void CalculateSinCos(float turnRate);
    // The heading after one step of steering.
    Vec2 CalculateNewDirection(Node* target) const;

    bool IsSteering() const { return isSeeking; }

    bool stopSeeking = false;   // set by the owner: it flies straight on
    Vec2 moveDirection{0, 1};   // length 1
    float speed = 0;

private:
    Routine TargetSeek(Flight flight);
    Routine StopSeeking();
    Routine MoveOut(Flight flight);
    void Advance(float time, bool faceMotion);

    Ref<Node> target;
    bool isSeeking = false;
    float cos = 1, sin = 0;   // of the turn of one step
    AUTHORED(Component)
};
