#pragma once

#include "game/battle/enemies/creeps/creep.h"

// Creeps that attack on their own, like small elites, without commands from the wave.
class Raider : public Creep {
public:
    Raider() { explodeEffectName = "EliteEnemiesExplode"; }

    bool isFree() const override { return Creep::isFree() && !shooting; }
    void TakeDamage(float damage) override;
    // Ignores the wave's bullet speed modifier.
    void ReassignMobBevior(const MobBehaviorDifficult& mobDifficult, const DifficultScaling& difficultScaling,
                           float bulletSpeedMod) override;
    void Die(bool killed) override;

    // One heavy shot, or repeated ones. Called from animation clips.
    Coroutine BigShot();
    Coroutine BigShots();

protected:
    bool shooting = false;   // an attack is under way
    Node* shootPoint = nullptr;
    float bigShotSpeed = 1;   // multiplies bulletSpeed

    METHODS(BigShot, BigShots)
    PROPERTIES(Creep, shootPoint, bigShotSpeed)
};
