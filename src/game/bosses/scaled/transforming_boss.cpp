#include "game/bosses/scaled/transforming_boss.h"

#include "platform/animation/animator.h"

constexpr float introPause = 0.5f;   // s

void TransformingBossBehavior::Validate(Reader& reader) const {
    MobBehavior::Validate(reader);
    if (idleAnims.size() != 3) reader.Error("needs three idle clips");
}

void TransformingBossBehavior::SpawnBoss() {
    MobBehavior::SpawnBoss();
    animator->OverrideClip("Idle", idleAnims.front());
    PlayEntryLoop();
}

Coroutine TransformingBossBehavior::OpenPhase() {
    if (currentPhaseIndex == 0) co_await FinishEntry({.duration = animator->Length("ActionEnd1") + introPause});
    else co_await Stunned();
    StartPhase();
}

Coroutine TransformingBossBehavior::Stunned() {
    const int stunIndex = currentPhaseIndex - 1, action = currentPhaseIndex + 1;
    BeginStun(stunIndex);
    for (const std::string& name : currentPhase->hitBoxNames) hitboxes.at(name)->DisableHitBox();   // until StartPhase
    co_await Seconds{StunLength(stunIndex)};
    baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = action});
    animator->OverrideClip("Idle", idleAnims[static_cast<size_t>(currentPhaseIndex)]);
    Roar();
    co_await Seconds{animator->Length("Action" + std::to_string(action))};
    EndStun();
}
