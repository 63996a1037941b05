/*
 * Moves a boss with tweens on its own node. The swing has no loop: when a leg completes, its
 * callback flips the direction and starts the next one, until StopMovement stops the tweens. That
 * call stops everything tweened on the node, not just the swing.
 */
#include "game/bosses/framework/boss_movement.h"

void BossMovement::StartMovement(BossMovementType type) {
    switch (type) {
        case BossMovementType::Teleport: break;
        case BossMovementType::Swing: Swing(GetNode()->WorldPosition().y, true); break;
        case BossMovementType::SwingBoss: Swing(GetNode()->WorldPosition().y, false); break;
        case BossMovementType::MoveToMiddle: MoveToMiddle(); break;
    }
}

void BossMovement::Swing(float height, bool keepsHeight) {
    // With no width, each leg would end as it starts.
    if (swingX == 0) {
        TweenWorldPosition(GetNode(), {0, height}, TweenDuration::FromSpeed(swingSpeed));
        return;
    }
    auto turnBack = [this, height, keepsHeight] {
        // The flip must come first, since Swing takes its target side from direction. With the
        // default swingX, targets alternate between -0.5 and 0.5, so a full leg of 1 unit takes
        // about 1.8 s.
        direction = -direction;
        Swing(keepsHeight ? height : GetNode()->WorldPosition().y, keepsHeight);
    };
    TweenWorldPosition(GetNode(), {swingX * direction, height}, TweenDuration::FromSpeed(swingSpeed),
                       {.ease = Ease::InOutQuad, .onComplete = turnBack});
}

void BossMovement::MoveToMiddle() { TweenWorldPosition(GetNode(), {}, 1); }

void BossMovement::StopMovement() { Tweens::StopAll(*GetNode()); }

COMPONENT(BossMovement)
