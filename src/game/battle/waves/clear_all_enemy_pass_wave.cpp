/*
 * Deals every active enemy in the scene a huge amount of damage, if `clearAllEnemy` is set.
 */
#include "game/battle/waves/clear_all_enemy_pass_wave.h"

#include "game/battle/enemies/base_enemy.h"

COMPONENT(ClearAllEnemyPassWave)   // dormant

void ClearAllEnemyPassWave::ClearAllEnemyBoss() {
    if (!clearAllEnemy) return;
    // Collected first and held as Refs, since one enemy's death may destroy others before their
    // turn.
    std::vector<Ref<BaseEnemy>> all;
    for (BaseEnemy* enemy : Scene::FindAll<BaseEnemy>()) all.push_back(enemy);
    for (BaseEnemy* enemy : all) {
        if (enemy && enemy->GetNode()->IsActiveInHierarchy()) enemy->TakeDamage(10'000'000);
    }
}
