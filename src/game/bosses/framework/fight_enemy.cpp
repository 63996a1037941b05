/*
 * Connects a boss's enemy component to the FightBehavior on its own node: calls that start the
 * fight are passed on to it, and the beaten state and phase index are read back from it.
 */
#include "game/bosses/framework/fight_enemy.h"

#include "game/bosses/framework/boss_scaling.h"
#include "game/bosses/framework/fight_behavior.h"
#include "game/data/game_data.h"
#include "platform/collision/collider.h"

void FightEnemy::OnCreate() {
    BaseEnemy::OnCreate();
    if (boxCollider)
        std::exchange(boxCollider, nullptr)->SetEnabled(false);   // permanently: the pointer is cleared too
    // The methods below use this pointer without a check, so the node must have a FightBehavior.
    behavior = GetNode()->Get<FightBehavior>();
}

void FightEnemy::StartBossFight() { behavior->SpawnBoss(); }

void FightEnemy::StartSelfBehavior() {
    const float difficulty = BossScaling::ClampBattleDifficulty();
    behavior->SetBossScaling(GameData::Instance()->difficultScaling, difficulty);
    behavior->StartBehavior();
    inScreen = true;
}

bool FightEnemy::IsBeaten() const { return behavior->Dead(); }
int FightEnemy::PhaseIndex() const { return behavior->CurrentPhaseIndex(); }
