#pragma once

#include "game/battle/enemies/creeps/creep.h"

// Creeps that attack by themselves, like small elites: they need no orders.
class Raider : public Creep {
public:
    Raider() { explodeEffectName = "EliteEnemiesExplode"; }

    bool isFree() const override { return Creep::isFree() && !shooting; }
    void TakeDamage(float damage) override;
    // Their shots keep their speed, whatever the wave does to those of the others.
    void ReassignMobBevior(const MobBehaviorDifficult& mobDifficult, const DifficultScaling& difficultScaling,
                           float bulletSpeedMod) override;
    void Die(bool killed) override;

    // Heavy shots, one or again and again; for clips that ask for them.
    Routine BigShot();
    Routine BigShots();

protected:
    // Turned to the ship, it glows and hums, then it is ready to fire.
    Routine Aim(float seconds);

    bool shooting = false;   // an attack is under way
    Node* shootPoint = nullptr;
    float bigShotSpeed = 1;   // times the speed of its shots

    CALLED(BigShot, BigShots)
    AUTHORED(Creep, shootPoint, bigShotSpeed)
};
