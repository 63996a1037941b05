#pragma once

#include "game/battle/enemies/enemy_behavior.h"
#include "game/data/levels/difficulty.h"

class BaseEnemy;

// Drives one kind of action in a wave: periodically picks live enemies and commands them to dive, shoot or stalk.
// Attached to the WaveController's node and reused by later waves.
class WaveBehavior : public Component {
public:
    virtual void StartWaveBehavior();
    virtual void StopWaveBehavior();
    // Issues one round of commands.
    virtual void Action() {}
    // Called at the start of a wave and whenever its difficulty rises.
    virtual void SetSkillRate(const MobBehaviorDifficult&, const DifficultScaling&, BehaviorScript) {}

    void OnDestroy() override { playingWaveBehavior = false; }

    float coolDown = 0;   // s until the next round
    bool playingWaveBehavior = false;

protected:
    using Enemies = std::vector<Ref<BaseEnemy>>;

    // Live enemies that have this behaviour, in spawn order.
    static std::vector<BaseEnemy*> EnemiesWith(BehaviorType behavior);
    // The idle creeps among them that pass `filter`.
    static Enemies IdleCreeps(BehaviorType behavior, const std::function<bool(const BaseEnemy&)>& filter = {});
    // Truncates to `count`; a negative count clears the list.
    static void KeepFirst(Enemies& enemies, int count);
    // False if it is gone or has become busy since it was chosen.
    static bool IsReady(const BaseEnemy* enemy);
    static void SendCommand(BaseEnemy& enemy, BehaviorType behavior, const EnemyCommand& order);

    // Stochastic rounding: 2.25 gives 2 with probability 0.75, otherwise 3.
    static int RoundRandomly(float limit);
    // Subtracted from the number of shooters in a round.
    static int BulletsInFlight();
    static Seconds ShotPause();

private:
    Coroutine RunRounds();
    PROPERTIES(Component)
};
