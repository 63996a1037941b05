#pragma once

#include "game/bosses/framework/fight_enemy.h"

class MinibossBehavior;

class MiniBoss : public FightEnemy {
public:
    void Die(bool killed) override;
    PROPERTIES(FightEnemy)
};

// A part with its own health and health bar.
class MiniBossHitBox : public HitBox {
public:
    void EnableHitBox() { Arm(); }
    using BaseEnemy::Init;
    void Init(MinibossBehavior* mobBehavior, float health);
    void TakeDamage(float damage) override;

    void Validate(Reader& reader) const override;
    void OnCreate() override;
    void LateUpdate() override;

private:
    void ShowHealth();

    Optional<Node*> healthBar;   // its child "Fill" shows the health left
    Node* healthFill = nullptr;
    MinibossBehavior* mobBehavior = nullptr;
    PROPERTIES(HitBox, healthBar)
};
