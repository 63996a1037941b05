#include "game/battle/enemies/enemy_behavior.h"

#include "game/battle/enemies/base_enemy.h"

void EnemyBehavior::OnCreate() { baseEnemy = GetNode()->Get<BaseEnemy>(); }
