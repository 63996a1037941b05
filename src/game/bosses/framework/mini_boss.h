#pragma once

#include "game/bosses/framework/hit_box.h"

class MinibossBehavior;

// A miniboss's enemy component. It takes no damage itself: its hit boxes do, and its MinibossBehavior runs the fight.
class MiniBoss : public BaseEnemy {
public:
    // Called once when its wave starts.
    void SpawnMiniBoss();
    void StartBossFight() override { SpawnMiniBoss(); }
    void StartSelfBehavior() override;
    void TakeDamage(float damage) override { HitBox::DamageNearest(*this, damage); }
    void Die(bool killed) override;
    bool IsBeaten() const override;
    int PhaseIndex() const override;

    void OnCreate() override;

private:
    MinibossBehavior* mobBehavior = nullptr;
    PROPERTIES(BaseEnemy)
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
