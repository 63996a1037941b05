#include "game/bosses/minibosses/water_ball_spawner.h"

#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "platform/base/random.h"

constexpr float ballSpeed = 10;      // units/s
constexpr float launchSpread = 30;   // degrees to either side of straight down

void BWaterBallBaseEnemy::Init(const Enemy& enemy, const EnemySlot& slot) {
    BaseEnemy::Init(enemy, slot);
    waterBallManager->SetConfig(enemy, slot);
}

void BWaterBallBaseEnemy::TakeDamage(float) { GameController::Instance()->RemoveEnemy(this, true, true); }

void BWaterBallChild::InitChild(size_t level, BWaterBallManager* manager, Vec2 direction, float health, float speed) {
    managerBall = manager;
    flight = {.position = GetNode()->WorldPosition(), .direction = direction, .speed = speed};
    SetMiniProp(health);
    canTakeDamage = true;
    if (level >= wBChildData.size()) return;
    const auto& [color, size] = wBChildData[level];
    spriteMask->color = color;
    GetNode()->SetLocalScale({size, size});
    flight.radius = size / 3;
}

void BWaterBallChild::TakeDamage(float damage) {
    if (canTakeDamage) BaseEnemy::TakeDamage(damage);
}

void BWaterBallChild::Die(bool) {
    canTakeDamage = false;
    if (managerBall) managerBall->EnemyDieCheck(this);
}

void BWaterBallChild::Update() {
    BaseEnemy::Update();
    if (!canMove) return;
    flight.minBounceAngle = static_cast<float>(Random::gameplay.Int(10, 30));
    flight.Advance(Time::Delta());
    GetNode()->SetWorldPosition(flight.position);
}

void BWaterBallManager::SetConfig(const Enemy& enemy, const EnemySlot& slot) {
    GetNode()->SetWorldPosition({});
    this->enemy = enemy;
    enemySlot = slot;
    isSpawnDone = false;
    listBall.clear();
}

BWaterBallChild* BWaterBallManager::SpawnEnemyPhase1(Vec2 position, int level) {
    Node* node = Pooling::Instance().SpawnObject(ballChildName, position, true, "Enemies/");
    auto* ball = node ? node->Get<BWaterBallChild>() : nullptr;
    if (!ball) return nullptr;
    ball->Init(enemy, enemySlot);
    const Vec2 direction = FromAngle(Random::gameplay.Float(-launchSpread, launchSpread) - 90);
    const float health = std::ldexp(static_cast<float>(enemy.baseHP), level - maxSplit);
    ball->InitChild(static_cast<size_t>(level), this, direction, health, ballSpeed);
    GameController::Instance()->AddEnemy(ball);
    listBall.push_back(ball);
    return ball;
}

void BWaterBallManager::FixedUpdate() {
    if (isSpawnDone && listBall.empty()) waterBallBaseEnemy->DieEnemy();
}

COMPONENT(BWaterBallBaseEnemy)
COMPONENT(BWaterBallChild)
COMPONENT(BWaterBallManager)
