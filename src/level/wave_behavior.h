#pragma once

#include "level/difficulty.h"
#include "platform/scene/node.h"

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

    void Destroyed() override;

    float coolDown = 0;   // s, to the next round
    bool playingWaveBehavior = false;

protected:
    using Enemies = std::vector<Ref<BaseEnemy>>;

    // Those that live and are fit for an order, in the order in which they came.
    static Enemies Choose(const std::function<bool(const BaseEnemy&)>& fit);
    // No more than so many of them.
    static void Limit(Enemies& enemies, int count);
    // A limit of 2.25 is 2 in three of four cases, else 3.
    static int RoundByChance(float limit);
    // s, between two shots of a round
    static float ShotPause();

private:
    Routine Act();
    AUTHORED(Component)
};
