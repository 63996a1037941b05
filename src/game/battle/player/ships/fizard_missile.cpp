/*
 * Each hit either uses up a pierce and sends the missile on to another target, or makes it
 * explode.
 */
#include "game/battle/player/ships/fizard_missile.h"

#include "game/battle/enemies/dummy_target.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/projectiles/seeking.h"

void FizardMissile::HitEnemy(BaseEnemy*) {
    // With 2 pierces, the first two hits leave 1 and 0, and the third explodes.
    if (pierceCount-- < 1) return Explode(bullletExplodeName);
    ShowExplosion(1.5f);
    // The nearest is the enemy just hit.
    std::vector<Node*> enemies = GameController::Instance()->EnemysNearestToObject(GetNode());
    // A lone enemy is targeted again.
    if (enemies.empty()) seeking->ChangeTarget(DummyTarget::Instance()->GetNode());
    else seeking->ChangeTarget(enemies[std::min<size_t>(1, enemies.size() - 1)]);
}

COMPONENT(FizardMissile)
