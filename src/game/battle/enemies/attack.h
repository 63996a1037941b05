#pragma once

#include "game/battle/enemies/enemy_behavior.h"

// Passes the orders to shoot on to its enemy, then lets it rest.
class Attack : public EnemyBehavior {
public:
    bool attacking = false;   // set by the enemy for as long as it aims and shoots

    bool isFree() const override { return Time::Now() >= restsUntil && !attacking; }
    void Action(const Order& order) override;

private:
    float restsUntil = 0;   // s of game time
    AUTHORED(EnemyBehavior)
};
