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
    // In single file along a world-space path.
    void TrainDive(const Enemies& enemies, const std::vector<Vec2>& path, bool shootWhileDiving);
    // All at once around a leader.
    void StickDive(const Enemies& enemies, const std::vector<Vec2>& path, bool shootWhileDiving);
    // A zigzag from height `y` down to the ship and back up.
    static std::vector<Vec2> PathGenerator(float y);
    // All enemies dive and don't return.
    void LastDive();

    void Start() override;

    int divingLimit = 0;         // maximum simultaneous divers
    float defaultCoolDown = 0;   // s
    float diveAmountMod = 1, diveSpeedMod = 1;
    float diveSpeed = 0;                           // units/s
    std::vector<BehaviorType> diveTypes;           // of this wave
    std::map<BehaviorType, int> diveChoosenRate;   // cumulative weights
    int totalRandomValue = 0;
    bool groupDive = false, groupDiving = false;
    Enemies divingEnemies;

private:
    void Dive(BaseEnemy& enemy, const EnemyCommand& order);
    BehaviorType PickDiveType() const;
    Coroutine DiveOneByOne(Enemies enemies);
    Coroutine LastDiveOneByOne(Enemies enemies);
    PROPERTIES(WaveBehavior)
};
