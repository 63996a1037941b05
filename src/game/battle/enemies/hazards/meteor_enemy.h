#pragma once

#include "game/battle/enemies/base_enemy.h"

// A rock that spins as it drifts.
class MeteorEnemy : public BaseEnemy {
public:
    void Die(bool killed) override;

    void Start() override;
    void Update() override;
    void OnDisable() override;

protected:
    float rotateSpeed = 0;   // degrees/s

private:
    std::vector<int> rotateRange;   // min and max spin, degrees/s
    Node* stone = nullptr;
    PROPERTIES(BaseEnemy, rotateRange, stone)
};
