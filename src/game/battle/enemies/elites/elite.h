#pragma once

#include "game/battle/enemies/armed_enemy.h"

enum class EliteHitSound { None, Light, Armored };

// A large enemy that runs its own attacks once it is in its slot. A subclass starts them in StartSelfBehavior and
// undoes its own state (shields, beams) in Die.
class Elite : public ArmedEnemy {
public:
    Elite() { explodeEffectName = "EliteEnemiesExplode"; }

    bool isFree() const override { return ArmedEnemy::isFree() && !shooting; }
    void TakeDamage(float damage) override;
    // Ignores the wave's bullet speed modifier.
    void ReassignMobBevior(const MobBehaviorDifficult& mobDifficult, const DifficultScaling& difficultScaling,
                           float bulletSpeedMod) override;
    void Die(bool killed) override;

    void OnSpawn() override;

protected:
    bool shooting = false;                          // an attack is under way, so the wave gives it no orders
    EliteHitSound hitSound = EliteHitSound::None;   // in addition to the common one
    PROPERTIES(ArmedEnemy, hitSound)
};
