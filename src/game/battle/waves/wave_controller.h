#pragma once

#include "game/battle/waves/game_wave.h"
#include "game/core/singleton.h"
#include "game/data/levels/formation.h"
#include "platform/collision/layers.h"

class BaseEnemy;
class EnemyCarrier;
class WaveBehavior;

// Runs one wave at a time: brings its enemies into formation, moves the formation, and has them dive, shoot and stalk.
// GameController starts each wave and reports each removed enemy.
class WaveController : public SceneSingleton<WaveController> {
public:
    // Does nothing while a wave runs.
    void StartWave(GameWave newWave);
    void OnWaveEnd();
    void Reset() { waveStarted = false; }
    bool IsRunning() const { return waveStarted; }
    // Called when the wave takes too long: raises its difficulty step by step.
    void DifficultIncrease();

    const GameWave& CurrentWave() const { return wave; }   // still valid after the wave has ended
    const Formation* CurrentFormation() const { return formation; }
    bool MovingRight() const { return movingRight; }
    float SwingSpeed() const { return swingSpeed; }   // units/s

    // Sends an enemy along its slot's entry path without delay.
    void SpawnEnemy(BaseEnemy* baseEnemy, const EnemySlot& slot);
    void EnemyReachEndPoint(BaseEnemy* baseEnemy);
    void EnemyDie(BaseEnemy* enemy, bool checkMove);
    // Restarts looping enemies together once the last of them has finished its path.
    void CheckLoopEnemy();
    // Called when all enemies are in position: the formation starts to move and attack.
    void FormationPhaseTwo();

    void StartSwing(bool start);
    void StartSwap(bool start);
    void CancelSwing() { swinging = false; }
    void CancelSwap();

    Node* enemyContainer = nullptr;   // entry paths are local to it; swinging moves it
    Node* obstacleContainer = nullptr;
    Node* carrierEntryContainer = nullptr;
    MobBehaviorDifficult mobBehaviorDifficult;   // at the start of the wave

private:
    using Carriers = std::vector<EnemyCarrier*>;

    void FindFormation();
    Carriers SpawnCarriers();
    void SpawnEnemies(const Carriers& carriers);
    void StartEntry(BaseEnemy* enemy, const EnemySlot& slot, const Carriers& carriers);
    float CheckPointDelay(WaveType type, int checkPoint) const;   // s
    void SpawnObstacles();
    void DistributeGold();
    void SetUpBehaviors();
    void SetUpBehavior(BehaviorType type);
    template <class Behavior>
    Behavior* GetOrAddBehavior(BehaviorType type);
    WaveBehavior* FindBehavior(BehaviorType type) const;
    void ApplySkillRate(BehaviorType type);

    Coroutine SpawnEnemy(float spawnDelay, Ref<BaseEnemy> baseEnemy, EnemySlot slot);
    Coroutine EnemyLeap(float spawnDelay, Ref<BaseEnemy> baseEnemy, EnemySlot slot, bool useLeapTrail);
    void FollowPath(BaseEnemy* enemy, const EnemySlot& slot, void (WaveController::*arrived)(BaseEnemy*));
    void LoopPath(BaseEnemy* baseEnemy);
    float FlightSpeed(const EnemySlot& slot) const { return slot.moveSpeed * wave.mobDifficult.formationSpeed; }
    void CheckIsAllEnemyAtEndPoint();
    void FormationSequenceStart();
    void StartMoving();
    void StartBehaviors();
    void StartSelfBehavior(BaseEnemy* enemy);

    Coroutine Swing();
    Coroutine Swap();
    Coroutine HoarderSwap(Ref<BaseEnemy> hoarder);
    BaseEnemy* FindNeighbour(const BaseEnemy& enemy) const;
    void SwapSlots(BaseEnemy* enemy, BaseEnemy* neighbour, bool staysBusy);

    Coroutine IncreaseMobDiff();
    void ReassignMobBevior();

    GameWave wave;
    const Formation* formation = nullptr;
    std::map<BehaviorType, WaveBehavior*> waveBehaviors;
    std::vector<Ref<BaseEnemy>> selfBehaviorStarted;   // enemies whose StartSelfBehavior has been called this wave
    std::vector<CoroutineHandle> difficultyCoroutines;
    CoroutineHandle swing, swap;
    bool waveStarted = false;
    bool waveAtPhaseTwo = false;
    bool difficultIncreasing = false;
    bool swinging = false, movingRight = false, swapping = false;
    float swingSpeed = 0.55f;          // units/s
    LayerMask enemyMask = {"Enemy"};   // for finding swap partners

    PROPERTIES(SceneSingleton, enemyContainer, obstacleContainer, carrierEntryContainer, enemyMask)
};
