#include "game/battle/enemies/hazards/meteor_enemy.h"

#include "game/core/in_game_sound.h"
#include "game/services/analytics/analytic_in_game.h"
#include "platform/animation/animator.h"
#include "platform/base/random.h"

void MeteorEnemy::Started() {
    if (rotateRange.size() >= 2) rotateSpeed = static_cast<float>(Random::looks.Whole(rotateRange[0], rotateRange[1]));
}

void MeteorEnemy::Disabled() {
    if (animator) animator->SetEnabled(false);
}

void MeteorEnemy::Frame() {
    BaseEnemy::Frame();
    if (stone) stone->SetTurn(stone->Turn() + rotateSpeed * Time::Delta());
}

void MeteorEnemy::Die(bool killed) {
    BaseEnemy::Die(killed);
    if (!killed) return;
    AnalyticInGame::KillEnemy("creep");
    InGameSound::Instance()->EnemyDie();
}

COMPONENT(MeteorEnemy)
