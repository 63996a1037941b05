#pragma once

#include "game/battle/enemies/base_enemy.h"

// A rock that spins as it drifts.
class MeteorEnemy : public BaseEnemy {
public:
    void Die(bool killed) override;

    void Started() override;
    void Frame() override;
    void Disabled() override;

protected:
    float rotateSpeed = 0;   // degrees/s

private:
    std::vector<int> rotateRange;   // min and max spin, degrees/s
    Node* stone = nullptr;
    AUTHORED(BaseEnemy, rotateRange, stone)
};
