#pragma once

#include "platform/scene/tween.h"

enum class BossMovementType { Teleport, Swing, MoveToMiddle, SwingBoss };

// How a boss or miniboss moves while it does nothing else.
class BossMovement : public Component {
public:
    // From side to side at the height where it stands, or once to the middle of the screen. SwingBoss takes its height
    // anew at each end.
    void StartMovement(BossMovementType type);
    void MoveToMiddle();
    void StopMovement();
    void PauseMovement() { Tweens::PauseAll(*GetNode()); }
    void PlayMovement() { Tweens::ResumeAll(*GetNode()); }

    void Taken() override { direction = -1; }

private:
    void Swing(float height, bool keepsHeight);

    float swingX = 0.5f;        // units to each side
    float swingSpeed = 0.55f;   // units/s
    float direction = -1;       // of the next turning point
    AUTHORED(Component, swingX, swingSpeed)
};
