#include "battle/game_controller.h"

#include "core/event_dispatcher.h"
#include "enemies/base_enemy.h"
#include "enemies/projectiles/bullet.h"
#include "player/item.h"
#include "player/magnet.h"
#include "player/ship_controller.h"

void GameController::Created() {
    instance = this;
    playerShip = Stage::Find<ShipController>();
    if (playerShip) shipTransform = playerShip->GetNode();
}

void GameController::Started() { InitNormalMode(); }
void GameController::InitNormalMode() { RegisterEvent(); }
void GameController::RegisterEvent() {}
void GameController::LoadObjectToPool() {}
void GameController::Disabled() {}
void GameController::LoadLevel(int levelNumber) { currentLevelNumber = levelNumber; }
bool GameController::IsLastWave() const { return true; }
bool GameController::isGameEnd() const { return IsLastWave() && enemies.empty(); }
void GameController::ResetScene() {}
void GameController::RestartGame() {}
void GameController::Lvl1Finished() {}
void GameController::PassLvl1() {}

void GameController::PhysicsStep() {}

void GameController::AddEnemy(BaseEnemy* enemy) { enemies.push_back(enemy); }

void GameController::RemoveEnemy(BaseEnemy* enemy, bool killed, bool) {
    Tweens::StopAll(*enemy->GetNode());
    enemy->Die(killed);
    enemy->GetNode()->SetActive(false);
    if (std::erase(enemies, enemy) && enemies.empty()) PostEvent(EventID::WaveEnd);
}

void GameController::ClearAllEnemy() {}
void GameController::ClearAllEnemyCheckWaveEnd() {}

void GameController::AddEnemyBullet(Bullet* bullet) { enemyBullets.push_back(bullet); }

void GameController::RemoveEnemyBullet(Bullet* bullet) {
    std::erase(enemyBullets, bullet);
    RemoveBullet(bullet);
}

void GameController::RemoveBullet(Bullet* bullet) { bullet->GetNode()->SetActive(false); }

void GameController::AddDropItem(Item* item) { items.push_back(item); }

void GameController::RemoveDropItem(Item* item) {
    std::erase(items, item);
    if (playerShip && playerShip->magnet) playerShip->magnet->RemoveItem(item);
    item->GetNode()->SetActive(false);
}

void GameController::DropItem(BaseEnemy*, Vec2) {}
void GameController::HoarderDropItem(Vec2) {}
void GameController::DropGold(BaseEnemy*, Vec2) {}
void GameController::CheckDropItemWhenEnemyDie(Vec2) {}
void GameController::DropCertainItem(const std::string&) {}

void GameController::SetDropRate(float defaultRate, float increasePerSec) {
    basePowerUpDropRate = defaultPowerUpDropRate = currentPowerUpDropRate = defaultRate;
    powerupDropRateIncreasePerSec = increasePerSec * Time::step;
}

Node* GameController::EnemyNearestToObject(const Node* source) const {
    std::vector<Node*> found = EnemysNearestToObject(source);
    return found.empty() ? nullptr : found.front();
}

Node* GameController::EnemyNearestToObject(const Node* source, float distance) const {
    Node* found = EnemyNearestToObject(source);
    bool near = found && (found->Position() - source->Position()).SquaredLength() <= distance * distance;
    return near ? found : nullptr;
}

Node* GameController::EnemyNearestToObjectExcept(const Node* source, const Node* currentTarget) const {
    std::vector<Node*> found = EnemysNearestToObject(source);
    std::erase(found, currentTarget);
    return found.empty() ? nullptr : found.front();
}

std::vector<Node*> GameController::EnemysNearestToObject(const Node* source) const {
    std::vector<Node*> found;
    for (BaseEnemy* enemy : enemies) {
        if (enemy->inScreen) found.push_back(enemy->GetNode());
    }
    std::ranges::stable_sort(found, {}, [place = source->Position()](const Node* enemy) {
        return (enemy->Position() - place).SquaredLength();
    });
    return found;
}

COMPONENT(GameController)
