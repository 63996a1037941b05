#include "game/battle/effects/camera_shake.h"
#include "game/bosses/framework/mini_boss.h"
#include "game/bosses/framework/miniboss_behavior.h"

constexpr float deathShake = 1;   // s

class NewMiniBoss : public MiniBoss {
    PROPERTIES(MiniBoss)
};
COMPONENT(NewMiniBoss)

// The shield-bearing knight. It swings from side to side and never fires; its escort does.
class NewMiniBossBihavior : public MinibossBehavior {
    void StartMoving() override {
        baseEnemy->PlayAnimationState(AnimatorState::Idle);
        MinibossBehavior::StartMoving();
    }
    Coroutine DeadAnimation() override {
        baseEnemy->Bob(false, false);
        CameraShake::Instance().Shake(deathShake, 0.1f);
        co_await MinibossBehavior::DeadAnimation();
    }
    PROPERTIES(MinibossBehavior)
};
COMPONENT(NewMiniBossBihavior)
