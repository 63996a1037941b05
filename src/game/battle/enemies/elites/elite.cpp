#include "game/battle/enemies/elites/elite.h"

#include "game/battle/effects/camera_shake.h"
#include "game/core/in_game_sound.h"
#include "game/services/analytics/analytic_in_game.h"
#include "platform/animation/animator.h"

constexpr float deathShake = 0.5f;   // s

// Drops the triggers and the pose of an attack that its last death cut short.
void Elite::OnSpawn() {
    if (animator) animator->Reset();
}

void Elite::TakeDamage(float damage) {
    ArmedEnemy::TakeDamage(damage);
    if (hitSound == EliteHitSound::Light) InGameSound::Instance()->EliteGetHit();
    if (hitSound == EliteHitSound::Armored) InGameSound::Instance()->EliteTankGetHit();
}

void Elite::ReassignMobBevior(const MobBehaviorDifficult& mobDifficult, const DifficultScaling& difficultScaling,
                              float) {
    ArmedEnemy::ReassignMobBevior(mobDifficult, difficultScaling, 1);
}

void Elite::Die(bool killed) {
    ArmedEnemy::Die(killed);
    shooting = false;
    if (killed) {
        AnalyticInGame::KillEnemy("elite");
        InGameSound::Instance()->EnemyDie();
    }
    CameraShake::Instance().Shake(deathShake, 0.1f);
}

COMPONENT(Elite)
