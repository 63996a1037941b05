#pragma once

#include "game/battle/enemies/base_enemy.h"

// What the player's shots aim at when there is no enemy. It takes in every shot that reaches it, and nobody else ever
// aims at it, as it isn't among the battle's enemies.
class DummyTarget : public BaseEnemy {
public:
    static DummyTarget* Instance() { return instance; }

    void TakeDamage(float) override {}

    void Created() override;
    void Started() override { inScreen = true; }
    void ContactBegan(const Contact& contact) override;
    void BecameInvisible() override {}

private:
    static inline Ref<DummyTarget> instance;
    AUTHORED(BaseEnemy)
};
