/*
 * Sets a new rest deadline on every order, but passes just the three shooting actions on to the
 * enemy.
 */
#include "enemies/attack.h"

#include "data/static.h"
#include "enemies/base_enemy.h"

void Attack::Action(const Order& order) {
    restsUntil = Time::Now() + Static::enemyAttackCoolDown + 0.5f;
    bool isShot = order.action == ActionType::Shoot || order.action == ActionType::ShootFree ||
                  order.action == ActionType::AimShoot;
    if (isShot) baseEnemy->Action(order.action);
}

COMPONENT(Attack)
