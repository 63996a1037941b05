/*
 * Lets an enemy carry a manager that releases pooled balls, and marks that carrier dead when the
 * last ball is gone. The carrier's Init hands its data and a motionless slot to SetConfig, which
 * empties the manager's lists and works out the health of each split level; SpawnEnemyPhase1 needs
 * that table. A released ball moves itself and reports back from Die through EnemyDieCheck.
 */
#include "game/bosses/minibosses/water_ball_spawner.h"

#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "game/battle/waves/wave_controller.h"
#include "game/core/in_game_sound.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "platform/base/random.h"

constexpr float ballSpeed = 10;      // units/s
constexpr float launchSpread = 30;   // degrees to either side of straight down

void BWaterBallBaseEnemy::Init(const Enemy& enemy, const EnemySlot& slot) {
    // The balls get this motionless slot as well, since their own flight moves them.
    EnemySlot still = slot;
    still.spawnDelay = still.moveSpeed = 0;
    still.pathType = Curve::Straight;
    still.entryId.clear();
    still.spawnCheckPointId = 0;
    BaseEnemy::Init(enemy, still);
    waterBallManager->SetConfig(enemy, still);
}

void BWaterBallBaseEnemy::TakeDamage(float) {
    if (IsActiveAndEnabled()) GameController::Instance()->RemoveEnemy(this, true, true);
}

void BWaterBallChild::InitChild(size_t level, BWaterBallManager* manager, float health, Launch launch) {
    managerBall = manager;
    // The node must already stand at its starting point. Fields not named here return to their
    // defaults, so a reused ball keeps nothing of its last flight.
    flight = {.position = GetNode()->WorldPosition(), .direction = launch.direction, .speed = launch.speed};
    canMoveFB = launch.bounces;
    SetMiniProp(health);
    canTakeDamage = true;
    // A level without an entry keeps the node's present colour and scale, and the default flight
    // radius.
    if (level >= wBChildData.size()) return;
    const auto& [color, size] = wBChildData[level];
    spriteMask->color = color;
    GetNode()->SetLocalScale({size, size});
    flight.radius = size / 3;
}

void BWaterBallChild::TakeDamage(float damage) {
    // Die clears this flag, so later hits have no effect until InitChild sets it again.
    if (!canTakeDamage) return;
    HitFlash();
    InGameSound::Instance()->MiniBossGetHit();
    if (!health.TakeDamage(damage)) return;
    ShowExplosion();
    GameController::Instance()->RemoveEnemy(this, true, true);
}

void BWaterBallChild::Die(bool) {
    canTakeDamage = false;
    StopMove();
    if (managerBall) managerBall->EnemyDieCheck(this);
    InGameSound::Instance()->EliteStopCharge();
}

void BWaterBallChild::Update() {
    BaseEnemy::Update();
    if (canRote) objBody->SetLocalRotation(objBody->LocalRotation() - speedRotation * Time::Delta());
    if (!canMove) return;
    // Drawn before the ball advances, so that a bounce in this very step already uses the new
    // angle.
    flight.minBounceAngle = static_cast<float>(Random::gameplay.Int(10, 30));
    if (canMoveFB) flight.Advance(Time::Delta());
    else flight.position += flight.direction * flight.speed * Time::Delta();
    GetNode()->SetWorldPosition(flight.position);
}

void BWaterBallManager::SetConfig(const Enemy& enemy, const EnemySlot& slot) {
    GetNode()->SetWorldPosition({});
    this->enemy = enemy;
    enemySlot = slot;
    isSpawnDone = false;
    listBall.clear();
    borderMinX = Static::MinX() + 1;
    borderMaxX = Static::MaxX() - 1;
    borderMaxY = Static::MaxY() + 0.5f;
    listWaySpawns.clear();
    indexSpawn = 0;
    healthSplit.clear();
    // With a maxSplit of 2 and a baseHP of 100, levels 0, 1 and 2 get 25, 50 and 100.
    for (int level = 0; level <= maxSplit; ++level)
        healthSplit.push_back(std::ldexp(static_cast<float>(enemy.baseHP), level - maxSplit));
}

BWaterBallChild* BWaterBallManager::SpawnEnemyPhase1(Vec2 position, int level) {
    const auto index = static_cast<size_t>(level);
    // A negative level turns into a huge index in the cast, so this one test rejects it too.
    // Before SetConfig the table is empty and no level passes.
    if (index >= healthSplit.size()) return nullptr;
    Node* node = Pooling::Instance().SpawnObject(ballChildName, position, true, "Enemies/");
    auto* ball = node ? node->Get<BWaterBallChild>() : nullptr;
    if (!ball) return nullptr;
    ball->Init(enemy, enemySlot);
    if (const WaveController* waves = WaveController::Instance())
        ball->SetProp(enemy, waves->mobBehaviorDifficult, enemySlot, GameData::Instance()->difficultScaling);
    // Straight down is -90, so the launch angle lies between -120 and -60 degrees.
    const Vec2 direction = FromAngle(Random::gameplay.Float(-launchSpread, launchSpread) - 90);
    ball->InitChild(index, this, healthSplit[index], {.direction = direction, .speed = ballSpeed});
    ball->StartSelfBehavior();
    GameController::Instance()->AddEnemy(ball);
    listBall.push_back(ball);
    return ball;
}

void BWaterBallManager::EnemyDieCheck(BWaterBallChild* ball) {
    std::erase(listBall, ball);
    if (!isSpawnDone || !listBall.empty()) return;
    // The manager takes the place of the last ball, so that ball's node must not have moved away
    // yet.
    GetNode()->SetWorldPosition(ball->GetNode()->WorldPosition());
    waterBallBaseEnemy->DieEnemy();
}

void BWaterBallManager::FixedUpdate() {
    // Covers the case where the last ball died before isSpawnDone was set, when EnemyDieCheck had
    // to return early. Marking the carrier twice changes nothing.
    if (isSpawnDone && listBall.empty()) waterBallBaseEnemy->DieEnemy();
}

COMPONENT(BWaterBallBaseEnemy)
COMPONENT(BWaterBallChild)
COMPONENT(BWaterBallManager)
