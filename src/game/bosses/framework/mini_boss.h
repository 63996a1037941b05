#pragma once

#include "game/bosses/framework/hit_box.h"

class MinibossBehavior;

// What the battle sees of a miniboss. It takes no hits itself: its hit boxes do, and its behaviour fights.
class MiniBoss : public BaseEnemy {
public:
    // Once, as its wave starts: it appears.
    void SpawnMiniBoss();
    void StartSelfBehavior() override;
    void Die(bool killed) override;
    bool IsBeaten() const override;
    int PhaseIndex() const override;

    void Created() override;

private:
    MinibossBehavior* mobBehavior = nullptr;
    AUTHORED(BaseEnemy)
};

// A part with health of its own and a bar that shows it. Its first child is the bar, whose first child is the fill.
class MiniBossHitBox : public HitBox {
public:
    void EnableHitBox() { Arm(); }
    using BaseEnemy::Init;
    void Init(MinibossBehavior* mobBehavior, float health);
    void TakeDamage(float damage) override;

    void Created() override;
    void LateFrame() override;

private:
    void ShowHealth();

    Node *healthBar = nullptr, *healthFill = nullptr;
    MinibossBehavior* mobBehavior = nullptr;
    AUTHORED(HitBox)
};
