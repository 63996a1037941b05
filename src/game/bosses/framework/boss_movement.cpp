#include "game/bosses/framework/boss_movement.h"

void BossMovement::StartMovement(BossMovementType type) {
    switch (type) {
        case BossMovementType::Teleport: break;
        case BossMovementType::Swing: Swing(GetNode()->Position().y, true); break;
        case BossMovementType::SwingBoss: Swing(GetNode()->Position().y, false); break;
        case BossMovementType::MoveToMiddle: MoveToMiddle(); break;
    }
}

void BossMovement::Swing(float height, bool keepsHeight) {
    auto turnBack = [this, height, keepsHeight] {
        direction = -direction;
        Swing(keepsHeight ? height : GetNode()->Position().y, keepsHeight);
    };
    MoveTo(GetNode(), {swingX * direction, height}, Pace::Speed(swingSpeed),
           {.ease = Ease::InOutQuad, .then = turnBack});
}

void BossMovement::MoveToMiddle() { MoveTo(GetNode(), {}, 1); }

void BossMovement::StopMovement() { Tweens::StopAll(*GetNode()); }

COMPONENT(BossMovement)
