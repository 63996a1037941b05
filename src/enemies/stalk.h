#pragma once

#include "enemies/enemy_behavior.h"

// Leaves the formation for good and lunges at the ship.
class Stalk : public EnemyBehavior {
public:
    std::array<float, 2> accels{};   // units/s²; each lunge draws one between them

    bool isFree() const override { return !stalking; }
    void Action(const Order& order) override;

private:
    bool stalking = false;
    AUTHORED(EnemyBehavior)
};
