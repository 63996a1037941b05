#pragma once

#include "enemies/enemy_behavior.h"

// Passes the orders to shoot on to its enemy, then lets it rest.
class Attack : public EnemyBehavior {
public:
    bool attacking = false;   // set by the enemy as long as it aims and shoots

    bool isFree() const override { return coolDown <= 0 && !attacking; }
    void Action(const Order& order) override;

private:
    float coolDown = 0;   // s
    AUTHORED(EnemyBehavior)
};
