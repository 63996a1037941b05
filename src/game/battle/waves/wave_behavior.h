#pragma once

#include "game/battle/enemies/enemy_behavior.h"
#include "game/data/levels/difficulty.h"

class BaseEnemy;

// The brain of a wave for one kind of action: now and then it picks some of the living enemies and orders them to
// dive, shoot or stalk. It sits on the wave runner, which keeps it for later waves.
class WaveBehavior : public Component {
public:
    virtual void StartWaveBehavior();
    virtual void StopWaveBehavior();
    // Gives out one round of orders.
    virtual void Action() {}
    // At the start of a wave and whenever its difficulty has risen.
    virtual void SetSkillRate(const MobBehaviorDifficult&, const DifficultScaling&, BehaviorScript) {}

    void Destroyed() override { playingWaveBehavior = false; }

    float coolDown = 0;   // s, to the next round
    bool playingWaveBehavior = false;

protected:
    using Enemies = std::vector<Ref<BaseEnemy>>;

    // All living enemies that know how to behave so, in the order in which they came.
    static std::vector<BaseEnemy*> Able(BehaviorType behavior);
    // Of them: common ones without an order, that also suit.
    static Enemies Free(BehaviorType behavior, const std::function<bool(const BaseEnemy&)>& suits = {});
    // Keeps the first ones; none when the count isn't above 0.
    static void KeepFirst(Enemies& enemies, int count);
    // False if it has gone, or has got something to do since it was chosen.
    static bool IsReady(const BaseEnemy* enemy);
    static void Give(BaseEnemy& enemy, BehaviorType behavior, const Order& order);

    // A limit of 2.25 is 2 in three of four cases, else 3.
    static int RoundByChance(float limit);
    // So many fewer shoot in a round.
    static int ShotsInTheAir();
    static Seconds ShotPause();

private:
    Routine Act();
    AUTHORED(Component)
};
