#pragma once

#include "game/battle/waves/wave_behavior.h"

// Makes enemies shoot that fly about instead of holding a place.
class WaveFreeShooting : public WaveBehavior {
public:
    void Action() override;
    void SetSkillRate(const MobBehaviorDifficult& difficult, const DifficultScaling& diffScaling,
                      BehaviorScript behaviorScript) override;

    void Started() override;

    int bulletLimit = 0;         // shooters of a round
    float defaultCoolDown = 0;   // s
    float minX = 0, maxX = 0;    // not from the edges

private:
    Routine ShootOneByOne(Enemies enemies);
    AUTHORED(WaveBehavior)
};
