#pragma once

#include "game/battle/enemies/enemy_behavior.h"
#include "platform/scene/time.h"

// Forwards shoot commands to its enemy, with a cooldown.
class Attack : public EnemyBehavior {
public:
    bool attacking = false;   // set by the enemy while it aims and shoots

    bool isFree() const override { return Time::Now() >= coolDownEnd && !attacking; }
    void Action(const EnemyCommand& order) override;

private:
    double coolDownEnd = 0;   // s of game time
    PROPERTIES(EnemyBehavior)
};
