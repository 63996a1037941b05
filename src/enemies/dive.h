#pragma once

#include "enemies/enemy_behavior.h"

// Leaves the formation, attacks the ship in one of several ways and flies back into its place.
class Dive : public EnemyBehavior {
public:
    void SetDiveStat(float initialSpeed, float diveTurnRate, float acceleration);
    bool isFree() const override { return !isDiving; }
    void Action(const Order& order) override;
    // The last dive of a wave: it doesn't come back.
    void SpecialAction() override;

    bool isDiving = false;   // away from its place

private:
    float initialSpeed = 0;   // units/s
    float diveTurnRate = 0;   // degrees/s
    float acceleration = 0;   // units/s², down
    float maxSpeed = 0;       // units/s, of a dragonfly
    AUTHORED(EnemyBehavior)
};
