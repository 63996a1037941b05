#pragma once

#include "platform/scene/tween.h"

enum class BossMovementType { Teleport, Swing, MoveToMiddle, SwingBoss };

// Idle movement of a boss or miniboss.
class BossMovement : public Component {
public:
    // Swings from side to side at the current height, or moves once to the screen center. SwingBoss re-reads the height
    // at each end.
    void StartMovement(BossMovementType type);
    void MoveToMiddle();
    void StopMovement();
    void PauseMovement() { Tweens::PauseAll(*GetNode()); }
    void PlayMovement() { Tweens::ResumeAll(*GetNode()); }

    void OnSpawn() override { direction = -1; }

private:
    void Swing(float height, bool keepsHeight);

    float swingX = 0.5f;        // units to each side
    float swingSpeed = 0.55f;   // units/s
    float direction = -1;       // side of the next turning point
    PROPERTIES(Component, swingX, swingSpeed)
};
