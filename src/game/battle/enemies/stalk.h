#pragma once

#include "game/battle/enemies/enemy_behavior.h"

class Stalker;

// Leaves the formation for good and lunges at the ship.
class Stalk : public EnemyBehavior {
public:
    std::array<float, 2> accels{};   // min and max, units/s²; each lunge picks a random value

    bool isFree() const override { return !stalking; }
    void Action(const EnemyCommand& order) override;

    void OnCreate() override;
    void OnEnable() override { stalking = false; }

private:
    Coroutine StalkTarget();
    void Move(Vec2 delta);

    bool stalking = false;
    Stalker* stalker = nullptr;   // null for other enemy types, which don't aim before a lunge
    PROPERTIES(EnemyBehavior)
};
