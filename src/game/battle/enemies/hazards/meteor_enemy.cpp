#include "game/battle/enemies/hazards/meteor_enemy.h"

#include "game/core/in_game_sound.h"
#include "game/services/analytics/analytic_in_game.h"
#include "platform/animation/animator.h"
#include "platform/base/random.h"

void MeteorEnemy::Start() {
    if (rotateRange.size() >= 2) rotateSpeed = static_cast<float>(Random::cosmetic.Int(rotateRange[0], rotateRange[1]));
}

void MeteorEnemy::OnDisable() {
    if (animator) animator->SetEnabled(false);
}

void MeteorEnemy::Update() {
    BaseEnemy::Update();
    stone->SetLocalRotation(stone->LocalRotation() + rotateSpeed * Time::Delta());
}

void MeteorEnemy::Die(bool killed) {
    BaseEnemy::Die(killed);
    if (!killed) return;
    AnalyticInGame::KillEnemy("creep");
    InGameSound::Instance()->EnemyDie();
}

COMPONENT(MeteorEnemy)
