#pragma once

#include "level/formation.h"
#include "level/game_wave.h"
#include "platform/contact/layers.h"
#include "platform/scene/tween.h"

class BaseEnemy;
class WaveBehavior;

// Runs one wave at a time: brings its enemies into their formation, moves that, and has them dive, shoot and stalk.
// The battle decides when a wave starts, and tells it of each enemy that has gone.
class WaveController : public Component {
public:
    // That of the current scene; none in the menus.
    static WaveController* Instance() { return instance; }

    // Does nothing while a wave runs.
    void StartWave(GameWave wave);
    void OnWaveEnd();
    void Reset() { waveStarted = false; }
    // The wave takes too long: its enemies grow bolder, step by step.
    void DifficultIncrease();

    const GameWave& CurrentWave() const { return wave; }   // the last one when it is over
    const Formation* CurrentFormation() const { return formation; }
    bool MovingRight() const { return movingRight; }
    float SwingSpeed() const { return swingSpeed; }   // units/s
    bool IsAtPhaseTwo() const { return waveAtPhaseTwo; }

    // An enemy flies along its slot's path into its place, at once.
    void SpawnEnemy(BaseEnemy* baseEnemy, const EnemySlot& slot);
    void EnemyReachEndPoint(BaseEnemy* baseEnemy);
    void EnemyDie(BaseEnemy* enemy, bool checkMove);
    // Those that fly their ways again and again set out together, when the last of them has arrived.
    void CheckLoopEnemy();
    // All are in place: the formation moves and attacks.
    void FormationPhaseTwo();

    void StartSwing(bool start);
    void StartSwap(bool start);
    void CancelSwing() { swinging = false; }
    void CancelSwap();

    void Created() override;

    Node* enemyContainer = nullptr;   // entry paths are within it; swinging moves it
    Node* obstacleContainer = nullptr;
    Node* carrierEntryContainer = nullptr;
    MobBehaviorDifficult mobBehaviorDifficult;   // as the wave began

private:
    GameWave wave;
    const Formation* formation = nullptr;
    std::map<BehaviorType, WaveBehavior*> waveBehaviors;
    bool waveStarted = false;
    bool waveAtPhaseTwo = false;
    bool difficultIncreasing = false;
    bool swinging = false, movingRight = false, swapping = false;
    float swingSpeed = 0.55f;   // units/s
    Layers enemyMask;           // of those who change places

    static inline Ref<WaveController> instance;
    AUTHORED(Component, enemyContainer, obstacleContainer, carrierEntryContainer, enemyMask)
};
