#include "game/battle/enemies/elites/elite.h"

#include "game/battle/effects/camera_shake.h"
#include "platform/animation/animator.h"

constexpr float deathShake = 0.5f;   // s

// Drops the triggers and the pose of an attack that its last death cut short.
void Elite::OnSpawn() {
    if (animator) animator->Reset();
}

void Elite::ReassignMobBevior(const MobBehaviorDifficult& mobDifficult, const DifficultScaling& difficultScaling,
                              float) {
    ArmedEnemy::ReassignMobBevior(mobDifficult, difficultScaling, 1);
}

void Elite::Die(bool killed) {
    ArmedEnemy::Die(killed);
    if (killed) ReportKill("elite");
    CameraShake::Instance().Shake(deathShake, 0.1f);
}

COMPONENT(Elite)
