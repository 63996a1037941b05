#pragma once

#include "game/battle/waves/wave_behavior.h"

// Sends enemies of a formation diving at the ship, a few at a time.
class WaveDive : public WaveBehavior {
public:
    void StopWaveBehavior() override;
    void Action() override { SingleDive(); }
    void SetSkillRate(const MobBehaviorDifficult& difficult, const DifficultScaling& diffScaling,
                      BehaviorScript behaviorScript) override;
    void EnemyEndDive(BaseEnemy* enemy);

    void SingleDive();
    // A whole group flies one zigzag.
    void GroupDive();
    // One behind the other along a path in the world.
    void TrainDive(const Enemies& enemies, const std::vector<Vec2>& path, bool shootWhileDiving);
    // All at once around a leader.
    void StickDive(const Enemies& enemies, const std::vector<Vec2>& path, bool shootWhileDiving);
    // From a height down to the ship and up again.
    static std::vector<Vec2> PathGenerator(float y);
    // All leave their places for good.
    void LastDive();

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
    void Dive(BaseEnemy& enemy, const Order& order);
    BehaviorType DrawDive() const;
    Routine DiveOneByOne(Enemies enemies);
    Routine DiveForGood(Enemies enemies);
    AUTHORED(WaveBehavior)
};
