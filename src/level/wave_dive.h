#pragma once

#include <span>

#include "level/wave_behavior.h"

// Sends enemies of a formation diving at the ship, a few at a time.
class WaveDive : public WaveBehavior {
public:
    void StopWaveBehavior() override;
    void Action() override { SingleDive(); }
    void SetSkillRate(const MobBehaviorDifficult& difficult, const DifficultScaling& diffScaling,
                      BehaviorScript behaviorScript) override;
    void EnemyEndDive(BaseEnemy* enemy);

    void SingleDive();
    // A whole group flies one zigzag, one behind the other.
    void GroupDive();
    void TrainDive(const std::vector<BaseEnemy*>& enemies, const std::vector<Vec2>& path, bool shootWhileDiving);
    // The same side by side, around a leader.
    void StickDive(const std::vector<BaseEnemy*>& enemies, const std::vector<Vec2>& path, bool shootWhileDiving);
    // All leave their places for good.
    void LastDive();
    static std::vector<Vec2> PathGenerator(float y);

    void Started() override;

    int divingLimit = 0;         // at one time
    float defaultCoolDown = 0;   // s
    float diveAmountMod = 1, diveSpeedMod = 1;
    float diveSpeed = 0;                           // units/s
    std::vector<BehaviorType> diveTypes;           // of this wave
    std::map<BehaviorType, int> diveChoosenRate;   // the sum of the weights up to each kind
    int totalRandomValue = 0;
    bool groupDive = false, groupDiving = false;
    Enemies divingEnemies;

private:
    BehaviorType DrawDive() const;
    Routine DiveOneByOne(Enemies enemies);
    Routine DiveForGood(Enemies enemies);
    AUTHORED(WaveBehavior)
};
