#pragma once

#include "game/bosses/framework/hit_box.h"

class FightBehavior;

// The enemy component of a boss or miniboss. It takes no damage itself: its hit boxes do, and its FightBehavior runs
// the fight.
class FightEnemy : public BaseEnemy {
public:
    void StartBossFight() override;
    void StartSelfBehavior() override;
    void TakeDamage(float damage) override { HitBox::DamageNearest(*this, damage); }
    bool IsBeaten() const override;
    int PhaseIndex() const override;

    void OnCreate() override;

private:
    FightBehavior* behavior = nullptr;
    PROPERTIES(BaseEnemy)
};
