#pragma once

#include "game/battle/enemies/armed_enemy.h"

// A large enemy that runs its own attacks once it is in its slot. A subclass starts them in StartSelfBehavior and
// undoes its own state (shields, beams) in Die.
class Elite : public ArmedEnemy {
public:
    Elite() { explodeEffectName = "EliteEnemiesExplode"; }

    // Ignores the wave's bullet speed modifier.
    void ReassignMobBevior(const MobBehaviorDifficult& mobDifficult, const DifficultScaling& difficultScaling,
                           float bulletSpeedMod) override;
    void Die(bool killed) override;

    void OnSpawn() override;

    PROPERTIES(ArmedEnemy)
};
