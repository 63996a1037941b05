#pragma once

#include "game/battle/enemies/creeps/creep.h"

// Creeps that attack on their own, like small elites, without commands from the wave.
class Raider : public Creep {
public:
    Raider() {
        explodeEffectName = "EliteEnemiesExplode";
        hitSound = EliteHitSound::Light;
    }

    // Ignores the wave's bullet speed modifier.
    void ReassignMobBevior(const MobBehaviorDifficult& mobDifficult, const DifficultScaling& difficultScaling,
                           float bulletSpeedMod) override;

    // One heavy shot, or repeated ones. Called from animation clips.
    Coroutine BigShot();
    Coroutine BigShots();

protected:
    Node* shootPoint = nullptr;
    float bigShotSpeed = 1;   // multiplies bulletSpeed

    METHODS(BigShot, BigShots)
    PROPERTIES(Creep, shootPoint, bigShotSpeed)
};
