/*
 * Passes the three kinds of shoot order on to the enemy. Every order restarts the cooldown, even
 * one that isn't passed on.
 */
#include "game/battle/enemies/attack.h"

#include "game/battle/enemies/base_enemy.h"
#include "game/data/static.h"

void Attack::Action(const EnemyCommand& order) {
    coolDownEnd = Time::Now() + Static::enemyAttackCoolDown + 0.5f;
    bool isShot = order.action == ActionType::Shoot || order.action == ActionType::ShootFree ||
                  order.action == ActionType::AimShoot;
    if (isShot) baseEnemy->Action(order.action);
}

COMPONENT(Attack)
