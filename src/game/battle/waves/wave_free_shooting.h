#pragma once

#include "game/battle/waves/wave_behavior.h"

// Makes free-flying enemies, which have no formation slot, shoot.
class WaveFreeShooting : public WaveBehavior {
public:
    void Action() override;
    void SetSkillRate(const MobBehaviorDifficult& difficult, const DifficultScaling& diffScaling,
                      BehaviorScript behaviorScript) override;

    void Start() override;

    int bulletLimit = 0;         // shooters per round
    float defaultCoolDown = 0;   // s
    float minX = 0, maxX = 0;    // only enemies within this range shoot

private:
    Coroutine ShootOneByOne(Enemies enemies);
    PROPERTIES(WaveBehavior)
};
