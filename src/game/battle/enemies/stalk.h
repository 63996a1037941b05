#pragma once

#include "game/battle/enemies/enemy_behavior.h"

class Stalker;

// Leaves the formation for good and lunges at the ship.
class Stalk : public EnemyBehavior {
public:
    std::array<float, 2> accels{};   // units/s²; each lunge draws one between them

    bool isFree() const override { return !stalking; }
    void Action(const Order& order) override;

    void Created() override;
    void Enabled() override { stalking = false; }

private:
    Routine StalkTarget();
    void Move(Vec2 way);

    bool stalking = false;
    Stalker* stalker = nullptr;   // aims before it lunges; others don't
    AUTHORED(EnemyBehavior)
};
