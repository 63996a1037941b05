#pragma once

#include "game/battle/enemies/base_enemy.h"
#include "game/bosses/framework/bouncing_ball.h"
#include "game/data/levels/definitions.h"
#include "platform/graphics/visual.h"

class BWaterBallManager;

// The look of a ball at one split level.
struct WaterBallChildData {
    Color colorChild;
    float resizeChild = 1;
    RECORD(colorChild, resizeChild)
};

// A split level and its weight in a random draw.
struct SpawnRandom {
    int rate = 0, spawnLevel = 0;
    RECORD(rate, spawnLevel)
};

// A round of balls whose levels are drawn at random.
struct WaySpawnBWaterBall {
    float time = 0, spawnSpeed = 0;
    bool haveAddSpawn = false;   // an extra ball of `addSpawnLevel`
    int addSpawnLevel = 0;
    float timeWaitNextTurn = 0;   // s
    std::vector<SpawnRandom> listSpawnLevel;
    RECORD(time, spawnSpeed, haveAddSpawn, addSpawnLevel, timeWaitNextTurn, listSpawnLevel)
};

// A round of balls with fixed levels and times.
struct WaySpawnBWB {
    int totalEmemy = 0, totalTime = 0;
    bool haveAddSpawn = false;   // an extra ball of `addSpawnLevel`
    int addSpawnLevel = 0;
    float timeWaitNextTurn = 0;   // s
    std::vector<int> arrayLevel, listTimeSpawn;
};

// A plain enemy that carries a spawner of water balls. No level uses it, and nothing schedules the balls yet.
class BWaterBallBaseEnemy : public BaseEnemy {
public:
    void Init(const Enemy& enemy, const EnemySlot& slot) override;
    void TakeDamage(float damage) override;   // any hit kills it
    void DieEnemy() { dead = true; }

    bool dead = false;   // its last ball is gone

    void OnSpawn() override { dead = false; }

private:
    BWaterBallManager* waterBallManager = nullptr;
    PROPERTIES(BaseEnemy, waterBallManager)
};

// A ball that the spawner has released.
class BWaterBallChild : public BaseEnemy {
public:
    struct Launch {
        Vec2 direction;
        float speed = 0;        // units/s
        bool bounces = false;   // off the edges; a ball that starts outside the screen must not
    };
    void InitChild(size_t level, BWaterBallManager* manager, float health, Launch launch);
    void InitMove(Vec2 direction) { flight.direction = direction; }
    void StopMove() { canMove = false; }
    void StartSelfBehavior() override { GetNode()->SetParent(nullptr); }
    void ReassignMobBevior(const MobBehaviorDifficult& difficult, const DifficultScaling& scaling, float) override {
        BaseEnemy::ReassignMobBevior(difficult, scaling, 1);
    }
    void TakeDamage(float damage) override;
    void Die(bool killed) override;

    bool canMove = false, canRote = false;

    void Update() override;

private:
    BouncingBall flight;
    Ref<BWaterBallManager> managerBall;
    bool canMoveFB = false, canTakeDamage = false;

    Node* objBody = nullptr;
    float speedRotation = 0;   // degrees/s, clockwise
    Visual* spriteMask = nullptr;
    std::vector<WaterBallChildData> wBChildData;   // by split level
    PROPERTIES(BaseEnemy, canMove, canRote, objBody, speedRotation, spriteMask, wBChildData)
};

// Releases balls and keeps track of them.
class BWaterBallManager : public Component {
public:
    void SetConfig(const Enemy& enemy, const EnemySlot& slot);
    // Each level below `maxSplit` halves the ball's health. Returns null if there is no such level or prefab.
    BWaterBallChild* SpawnEnemyPhase1(Vec2 position, int level);
    void EnemyDieCheck(BWaterBallChild* ball);

    bool isSpawnDone = false;   // every ball has been released

    void FixedUpdate() override;

private:
    Enemy enemy;
    EnemySlot enemySlot;
    std::vector<BWaterBallChild*> listBall;
    std::vector<float> healthSplit;   // by split level

    // Where and when to release balls. Nothing reads these yet.
    float borderMinX = 0, borderMaxX = 0, borderMaxY = 0;
    std::vector<WaySpawnBWaterBall> waySpawnBWaterBall;
    std::vector<WaySpawnBWB> listWaySpawns;
    int indexSpawn = 0;   // the next round

    BWaterBallBaseEnemy* waterBallBaseEnemy = nullptr;
    EnemyName ballChildName = "BWaterBallChild";
    int maxSplit = 2;
    PROPERTIES(Component, waterBallBaseEnemy, ballChildName, maxSplit, waySpawnBWaterBall)
};
