#pragma once

#include "game/battle/enemies/base_enemy.h"
#include "game/bosses/minibosses/bouncing_ball.h"
#include "game/data/levels/definitions.h"
#include "platform/graphics/visual.h"

class BWaterBallManager;

// The look of a ball at one split level.
struct WaterBallChildData {
    Color colorChild;
    float resizeChild = 1;
    RECORD(colorChild, resizeChild)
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
    void InitChild(size_t level, BWaterBallManager* manager, Vec2 direction, float health, float speed);
    void TakeDamage(float damage) override;
    void Die(bool killed) override;

    bool canMove = false;

    void Update() override;

private:
    BouncingBall flight;
    Ref<BWaterBallManager> managerBall;
    bool canTakeDamage = false;

    Visual* spriteMask = nullptr;
    std::vector<WaterBallChildData> wBChildData;   // by split level
    PROPERTIES(BaseEnemy, canMove, spriteMask, wBChildData)
};

// Releases balls and keeps track of them.
class BWaterBallManager : public Component {
public:
    void SetConfig(const Enemy& enemy, const EnemySlot& slot);
    // Each level below `maxSplit` halves the ball's health. Returns null if there is no such prefab.
    BWaterBallChild* SpawnEnemyPhase1(Vec2 position, int level);
    void EnemyDieCheck(BWaterBallChild* ball) { std::erase(listBall, ball); }

    bool isSpawnDone = false;   // every ball has been released

    void FixedUpdate() override;

private:
    Enemy enemy;
    EnemySlot enemySlot;
    std::vector<BWaterBallChild*> listBall;

    BWaterBallBaseEnemy* waterBallBaseEnemy = nullptr;
    EnemyName ballChildName = "BWaterBallChild";
    int maxSplit = 2;
    PROPERTIES(Component, waterBallBaseEnemy, ballChildName, maxSplit)
};
