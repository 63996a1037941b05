#pragma once

#include "game/battle/waves/wave_behavior.h"

// Makes enemies shoot from their slots in the formation.
class WaveAttack : public WaveBehavior {
public:
    void StopWaveBehavior() override;
    void Action() override;
    void SetSkillRate(const MobBehaviorDifficult& difficult, const DifficultScaling& diffScaling,
                      BehaviorScript behaviorScript) override;

    // `count` enemies, minus the bullets in flight, shoot one after another.
    void NormalShoot(int count);
    // A whole row or column shoots at once.
    void GroupShoot();
    // Picks one enemy per column, round-robin, until it has `count`.
    void MassShoot(int count);
    // Column after column.
    Coroutine SequenceColumnShoot();
    // All at once.
    void NoDelayAttack(const Enemies& enemies);

    int bulletLimit = 0;         // shooters per round
    float defaultCoolDown = 0;   // s
    float bulletSpeedMod = 1, bulletAmountMod = 1, bulletCoolDownMod = 1;
    bool aimShooting = false;   // aim at the ship
    bool massShoot = false, groupShoot = false, sequenceShoot = true;

private:
    void Shoot(BaseEnemy& enemy) const;
    Coroutine ShootOneByOne(Enemies enemies);
    PROPERTIES(WaveBehavior)
};
