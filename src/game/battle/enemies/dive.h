#pragma once

#include "game/battle/enemies/enemy_behavior.h"

// Leaves the formation, attacks the ship in one of several patterns and flies back to its slot.
class Dive : public EnemyBehavior {
public:
    void SetDiveStat(float initialSpeed, float diveTurnRate, float acceleration);
    // Busy from the command on, including the delay before a train dive.
    bool isFree() const override { return !isDiving; }
    void Action(const EnemyCommand& order) override;
    // The wave's final dive: starts as soon as the enemy is free, and doesn't return.
    void SpecialAction() override;

    void OnEnable() override;
    void OnDisable() override;

private:
    Coroutine SeekingDive();
    Coroutine RetreatDive();
    Coroutine DragonFlyDive();
    Coroutine PathDive(EnemyCommand order);
    Coroutine LastDive();

    Coroutine DivePrepair();
    Coroutine ShootWhileDive(float approximationDelay);
    void LeaveFormation();
    void RejoinFormation();
    void EndDive();
    void Fall(float seconds);
    void TurnTowards(Vec2 target);
    float CalculateTotalTimeToTarget(Vec2 destination) const;
    Vec2 ChooseDartTarget(bool toPlayer) const;

    float initialSpeed = 0;   // units/s
    float diveTurnRate = 0;   // degrees/s
    float acceleration = 0;   // units/s², down
    float maxSpeed = 0;       // units/s, for the dragonfly dive

    bool isDiving = false;
    bool lastDive = false;
    Ref<Node> parent;   // the formation that it left
    Vec2 positionInFormation;
    Vec2 moveDirection;   // units/s

    PROPERTIES(EnemyBehavior)
};
