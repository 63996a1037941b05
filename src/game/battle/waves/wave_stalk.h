#pragma once

#include "game/battle/waves/wave_behavior.h"

// Sets all hunters on the ship, one after the other.
class WaveStalk : public WaveBehavior {
public:
    void Action() override;
    void SetSkillRate(const MobBehaviorDifficult& difficult, const DifficultScaling& diffScaling,
                      BehaviorScript behaviorScript) override;

    float defaultCoolDown = 0.5f;   // s

private:
    Routine StalkOneByOne(Enemies enemies);
    AUTHORED(WaveBehavior)
};
