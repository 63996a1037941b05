#pragma once

#include "game/bosses/framework/hit_box.h"
#include "game/core/references.h"

class MobBehavior;

// A boss's enemy component. It takes no damage itself: its hit boxes do, and its MobBehavior runs the fight.
class Boss : public BaseEnemy {
public:
    // Called once when its wave starts.
    void SpawnBoss();
    void StartBossFight() override { SpawnBoss(); }
    void StartSelfBehavior() override;
    void TakeDamage(float damage) override { HitBox::DamageNearest(*this, damage); }
    bool IsBeaten() const override;
    int PhaseIndex() const override;

    void OnCreate() override;
    void OnContactBegin(const Contact&) override {}

private:
    MobBehavior* mobBehavior = nullptr;
    PROPERTIES(BaseEnemy)
};

// A boss part; hits on it reduce the current phase's health.
class BossHitBox : public HitBox {
public:
    using BaseEnemy::Init;
    void Init(MobBehavior* mobBehavior);
    void TakeDamage(float damage) override;
    bool CanBeHurt() const override { return HitBox::CanBeHurt() && isTakingDamage; }
    void HitBoxExplode();
    void DisableHitBox() { SetSolid(false); }
    // A shield deflects bullets visibly and passes no damage on.
    void SetShield(bool value) {
        isTakingDamage = !value;
        spawnHitEffect = value;
    }

    void OnContactBegin(const Contact& contact) override;

private:
    EffectName hitEffectName = "BulletExplode_Shield";
    bool isTakingDamage = true;    // if false, hits only make it flash
    bool spawnHitEffect = false;   // shows that bullets are deflected here
    MobBehavior* mobBehavior = nullptr;
    PROPERTIES(HitBox, hitEffectName, isTakingDamage, spawnHitEffect)
};
