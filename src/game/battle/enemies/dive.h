#pragma once

#include "game/battle/enemies/enemy_behavior.h"

// Leaves the formation, attacks the ship in one of several ways and flies back into its place.
class Dive : public EnemyBehavior {
public:
    void SetDiveStat(float initialSpeed, float diveTurnRate, float acceleration);
    // Busy from the order on, also while it waits for its turn in a train.
    bool isFree() const override { return !isDiving; }
    void Action(const Order& order) override;
    // The last dive of a wave, as soon as the enemy is free: it doesn't come back.
    void SpecialAction() override;

    void Enabled() override;
    void Disabled() override;

private:
    Routine SeekingDive();
    Routine RetreatDive();
    Routine DragonFlyDive();
    Routine PathDive(Order order);
    Routine LastDive();

    Routine DivePrepair();
    Routine ShootWhileDive(float approximationDelay);
    void LeavePlace();
    void BackInFormation();
    void EndDive();
    void Fall(float seconds);
    void TurnTowards(Vec2 target);
    float CalculateTotalTimeToTarget(Vec2 destination) const;
    Vec2 ChooseDart(bool toPlayer) const;

    float initialSpeed = 0;   // units/s
    float diveTurnRate = 0;   // degrees/s
    float acceleration = 0;   // units/s², down
    float maxSpeed = 0;       // units/s, of a dragonfly

    bool isDiving = false;
    bool lastDive = false;
    Ref<Node> parent;   // the formation that it left
    Vec2 positionInFormation;
    Vec2 moveDirection;   // units/s

    AUTHORED(EnemyBehavior)
};
