#pragma once

#include "game/battle/waves/wave_behavior.h"

// Sends all stalkers at the ship, one after another.
class WaveStalk : public WaveBehavior {
public:
    void Action() override;
    void SetSkillRate(const MobBehaviorDifficult& difficult, const DifficultScaling& diffScaling,
                      BehaviorScript behaviorScript) override;

    float defaultCoolDown = 0.5f;   // s

private:
    Coroutine StalkOneByOne(Enemies enemies);
    PROPERTIES(WaveBehavior)
};
