#pragma once

#include "game/battle/waves/game_wave.h"
#include "game/data/levels/formation.h"
#include "platform/collision/layers.h"

class BaseEnemy;
class EnemyCarrier;
class WaveBehavior;

// Runs one wave at a time: brings its enemies into their formation, moves that, and has them dive, shoot and stalk.
// The battle decides when a wave starts, and tells it of each enemy that has gone.
class WaveController : public Component {
public:
    // That of the current scene; none in the menus.
    static WaveController* Instance() { return instance; }

    // Does nothing while a wave runs.
    void StartWave(GameWave newWave);
    void OnWaveEnd();
    void Reset() { waveStarted = false; }
    bool IsRunning() const { return waveStarted; }
    // The wave takes too long: its enemies grow bolder, step by step.
    void DifficultIncrease();

    const GameWave& CurrentWave() const { return wave; }   // the last one when it is over
    const Formation* CurrentFormation() const { return formation; }
    bool MovingRight() const { return movingRight; }
    float SwingSpeed() const { return swingSpeed; }   // units/s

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

    void Created() override { instance = this; }

    Node* enemyContainer = nullptr;   // entry paths are within it; swinging moves it
    Node* obstacleContainer = nullptr;
    Node* carrierEntryContainer = nullptr;
    MobBehaviorDifficult mobBehaviorDifficult;   // as the wave began

private:
    using Carriers = std::vector<EnemyCarrier*>;

    void FindFormation();
    Carriers BringCarriers();
    void BringEnemies(const Carriers& carriers);
    void Enter(BaseEnemy* enemy, const EnemySlot& slot, const Carriers& carriers);
    float CheckPointDelay(WaveType type, int checkPoint) const;   // s
    void SpawnObstacles();
    void ShareGold();
    void SetUpBehaviors();
    void SetUp(BehaviorType type);
    template <class Behavior>
    Behavior* Use(BehaviorType type);
    WaveBehavior* Find(BehaviorType type) const;
    void Rate(BehaviorType type);

    Routine SpawnEnemy(float spawnDelay, Ref<BaseEnemy> baseEnemy, EnemySlot slot);
    Routine EnemyLeap(float spawnDelay, Ref<BaseEnemy> baseEnemy, EnemySlot slot, bool useLeapTrail);
    void Fly(BaseEnemy* enemy, const EnemySlot& slot, void (WaveController::*arrived)(BaseEnemy*));
    void LoopPath(BaseEnemy* baseEnemy);
    float FlightSpeed(const EnemySlot& slot) const { return slot.moveSpeed * wave.mobDifficult.formationSpeed; }
    void CheckIsAllEnemyAtEndPoint();
    void FormationSequenceStart();
    void StartMoving();
    void StartBehaviors();
    void StartSelfBehavior(BaseEnemy* enemy);

    Routine Swing();
    Routine Swap();
    Routine HoarderSwap(Ref<BaseEnemy> hoarder);
    BaseEnemy* FindNeighbour(const BaseEnemy& enemy) const;
    void ChangePlaces(BaseEnemy* enemy, BaseEnemy* neighbour, bool staysBusy);

    Routine IncreaseMobDiff();
    void ReassignMobBevior();

    GameWave wave;
    const Formation* formation = nullptr;
    std::map<BehaviorType, WaveBehavior*> waveBehaviors;
    std::vector<Ref<BaseEnemy>> fighting;   // those of this wave whose own behaviour has begun
    std::vector<Running> increases;
    Running swing, swap;
    bool waveStarted = false;
    bool waveAtPhaseTwo = false;
    bool difficultIncreasing = false;
    bool swinging = false, movingRight = false, swapping = false;
    float swingSpeed = 0.55f;       // units/s
    Layers enemyMask = {"Enemy"};   // of those who change places

    static inline Ref<WaveController> instance;
    AUTHORED(Component, enemyContainer, obstacleContainer, carrierEntryContainer, enemyMask)
};
