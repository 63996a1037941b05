#pragma once

#include "game/bosses/framework/hit_box.h"

class MobBehavior;

// What the battle sees of a boss. It takes no hits itself: its hit boxes do, and its behaviour fights.
class Boss : public BaseEnemy {
public:
    // Once, as its wave starts: it appears.
    void SpawnBoss();
    void StartSelfBehavior() override;
    void TakeDamage(float) override {}
    bool IsBeaten() const override;
    int PhaseIndex() const override;

    void Created() override;
    void ContactBegan(const Contact&) override {}

private:
    MobBehavior* mobBehavior = nullptr;
    AUTHORED(BaseEnemy)
};

// A part whose hits drain the boss's phase.
class BossHitBox : public HitBox {
public:
    using BaseEnemy::Init;
    void Init(MobBehavior* mobBehavior);
    void TakeDamage(float damage) override;
    void HitBoxExplode();
    void DisableHitBox() { SetSolid(false); }

    void ContactBegan(const Contact& contact) override;

private:
    std::string hitEffectName = "BulletExplode_Shield";
    bool isTakingDamage = true;    // else it only lights up
    bool spawnHitEffect = false;   // shows that shots do nothing here
    MobBehavior* mobBehavior = nullptr;
    AUTHORED(HitBox, hitEffectName, isTakingDamage, spawnHitEffect)
};
