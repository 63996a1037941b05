#pragma once

#include "game/bosses/framework/fight_enemy.h"
#include "game/core/references.h"

class MobBehavior;

class Boss : public FightEnemy {
public:
    void OnContactBegin(const Contact&) override {}
    PROPERTIES(FightEnemy)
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
