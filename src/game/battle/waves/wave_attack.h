#pragma once

#include "game/battle/waves/wave_behavior.h"

// Makes enemies shoot from their places in the formation.
class WaveAttack : public WaveBehavior {
public:
    void StopWaveBehavior() override;
    void Action() override;
    void SetSkillRate(const MobBehaviorDifficult& difficult, const DifficultScaling& diffScaling,
                      BehaviorScript behaviorScript) override;

    // So many, less the shots that are in the air, one after the other.
    void NormalShoot(int count);
    // All of one row or one column at once.
    void GroupShoot();
    // One of each column, over and over, until so many have been chosen.
    void MassShoot(int count);
    // Column after column.
    Routine SequenceColumnShoot();
    // All at once.
    void NoDelayAttack(const Enemies& enemies);

    int bulletLimit = 0;         // shooters of a round
    float defaultCoolDown = 0;   // s
    float bulletSpeedMod = 1, bulletAmountMod = 1, bulletCoolDownMod = 1;
    bool aimShooting = false;   // at the ship
    bool massShoot = false, groupShoot = false, sequenceShoot = true;

private:
    void Shoot(BaseEnemy& enemy) const;
    Routine ShootOneByOne(Enemies enemies);
    AUTHORED(WaveBehavior)
};
