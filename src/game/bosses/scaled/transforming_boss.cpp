#include "game/bosses/scaled/transforming_boss.h"

#include "game/battle/effects/camera_shake.h"
#include "game/core/in_game_sound.h"
#include "platform/animation/animator.h"

namespace {

constexpr float introPause = 0.5f;   // s
constexpr float roarShake = 0.4f;    // s

void Roar() {
    InGameSound::Instance()->BossRoar();
    CameraShake::Instance().Shake(roarShake);
}

}   // namespace

void TransformingBossBehavior::Validate(Reader& reader) const {
    MobBehavior::Validate(reader);
    if (phases.size() != 3 || idleAnims.size() != 3) reader.Error("needs three phases and three idle clips");
}

void TransformingBossBehavior::SpawnBoss() {
    MobBehavior::SpawnBoss();
    animator->OverrideClip("Idle", idleAnims.front());
    PlayEntryLoop();
}

Coroutine TransformingBossBehavior::OpenPhase() {
    if (currentPhaseIndex == 0) {
        baseEnemy->ExitActionLoop();
        Roar();
        co_await Seconds{animator->Length("ActionEnd1") + introPause};
    } else {
        co_await Stunned();
    }
    StartPhase();
}

Coroutine TransformingBossBehavior::Stunned() {
    const int stunIndex = currentPhaseIndex - 1, action = currentPhaseIndex + 1;
    BeginStun(stunIndex);
    co_await Seconds{animator->Length(stunIndex == 0 ? "Stunned" : "Stunned2")};
    baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = action});
    animator->OverrideClip("Idle", idleAnims[static_cast<size_t>(currentPhaseIndex)]);
    Roar();
    co_await Seconds{animator->Length("Action" + std::to_string(action))};
    EndStun();
}
