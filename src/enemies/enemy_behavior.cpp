/*
 * Caches the BaseEnemy of its own node for later orders.
 */
#include "enemies/enemy_behavior.h"

#include "enemies/base_enemy.h"

void EnemyBehavior::Created() { baseEnemy = GetNode()->Get<BaseEnemy>(); }
