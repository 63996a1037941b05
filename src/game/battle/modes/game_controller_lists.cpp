// Who lives and what flies in a battle, and what is left behind by those who go.

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/magnet.h"
#include "game/battle/player/pickups/item.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/bullet.h"
#include "game/battle/waves/wave_controller.h"
#include "game/core/event_dispatcher.h"
#include "game/data/static.h"

namespace {

constexpr float lastOfWave = 0.2f;      // share of a wave that leaves no power-up behind any more
constexpr size_t mostItems = 1;         // on screen; with more of them nothing is dropped by chance
constexpr int coinsOfBoss = 7;          // beside its gold, each worth 1
constexpr Vec2 announcedPlace{0, -2};   // of a wave's power-up

}   // namespace

// Enemies

void GameController::AddEnemy(BaseEnemy* enemy) { enemies.push_back(enemy); }

void GameController::RemoveEnemy(BaseEnemy* enemy, bool killed, bool checkMove) {
    Vec2 position = enemy->GetNode()->Position();
    TakeAway(enemy, killed);
    if (!std::erase(enemies, enemy)) return;
    if (killed) {
        if (enemy->GetNode()->name == "Hoarder") {
            HoarderDropItem(position);
            ++killedHoarder;
        } else {
            DropItem(enemy, position);
            DropGold(enemy, position);
        }
        CheckDropItemWhenEnemyDie(position);
    }
    WaveController* waves = WaveController::Instance();
    if (waves) {
        waves->EnemyDie(enemy, checkMove);
        waves->CheckLoopEnemy();
    }
    // Those that are summoned when a wave is over can't end it again.
    if (enemies.empty() && (!waves || waves->IsRunning())) PostEvent(EventID::WaveEnd);
}

void GameController::TakeAway(BaseEnemy* enemy, bool killed) {
    Tweens::StopAll(*enemy->GetNode());
    enemy->Die(killed);
    Pooling::Instance().ReturnObject(enemy->GetNode());
}

void GameController::ClearAllEnemy() {
    while (!enemies.empty()) {
        BaseEnemy* enemy = enemies.back();
        enemies.pop_back();
        TakeAway(enemy, false);
    }
}

void GameController::ClearAllEnemyCheckWaveEnd() {
    std::vector<Ref<BaseEnemy>> all(enemies.rbegin(), enemies.rend());
    for (BaseEnemy* enemy : all) {
        if (enemy) RemoveEnemy(enemy, false, true);
    }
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

Node* GameController::EnemyNearestToObject(const Node* source) const {
    return EnemyNearestToObjectExcept(source, nullptr);
}

Node* GameController::EnemyNearestToObject(const Node* source, float distance) const {
    Node* found = EnemyNearestToObject(source);
    bool near = found && (found->Position() - source->Position()).SquaredLength() <= distance * distance;
    return near ? found : nullptr;
}

Node* GameController::EnemyNearestToObjectExcept(const Node* source, const Node* currentTarget) const {
    Node* nearest = nullptr;
    float least = 0;
    for (BaseEnemy* enemy : enemies) {
        Node* node = enemy->GetNode();
        if (!enemy->inScreen || node == currentTarget) continue;
        float distance = (node->Position() - source->Position()).SquaredLength();
        if (nearest && distance >= least) continue;
        nearest = node;
        least = distance;
    }
    return nearest;
}

// Their shots

void GameController::AddEnemyBullet(Bullet* bullet) { enemyBullets.push_back(bullet); }

void GameController::RemoveEnemyBullet(Bullet* bullet) {
    std::erase(enemyBullets, bullet);
    RemoveBullet(bullet);
}

void GameController::RemoveBullet(Bullet* bullet) { Pooling::Instance().ReturnBullet(bullet); }

// Pickups and coins

void GameController::AddDropItem(Item* item) { items.push_back(item); }

void GameController::RemoveDropItem(Item* item) {
    std::erase(items, item);
    if (playerShip && playerShip->magnet) playerShip->magnet->RemoveItem(item);
    Pooling::Instance().ReturnObject(item->GetNode());
}

void GameController::PhysicsStep() { currentPowerUpDropRate += powerupDropRateIncreasePerSec; }

void GameController::SetDropRate(float defaultRate, float increasePerSec) {
    basePowerUpDropRate = defaultPowerUpDropRate = currentPowerUpDropRate = defaultRate;
    powerupDropRateIncreasePerSec = increasePerSec * Time::step;
}

Item* GameController::Drop(const std::string& name, Vec2 position) {
    Node* node = Pooling::Instance().SpawnObject(name, position, true, "Items/");
    Item* item = node ? node->Get<Item>() : nullptr;
    if (!item) return nullptr;
    item->InititalScatter();
    item->itemName = name;
    AddDropItem(item);
    return item;
}

void GameController::DropCertainItem(const std::string& name) { Drop(name, announcedPlace); }

void GameController::DropItem(BaseEnemy* enemy, Vec2 position) {
    bool isGuest = enemy->enemyType == EnemyType::Boss || enemy->enemyType == EnemyType::MiniBoss;
    if (!isGuest && CurrentGameWave().enemies.size() * lastOfWave >= enemies.size()) return;
    int roll = Random::rules.Whole(0, 100);
    if (currentPowerUpDropRate * dynamicDifBonusMod <= roll || items.size() > mostItems) return;
    DropOneOfLevel(position);
    currentPowerUpDropRate = defaultPowerUpDropRate;
}

void GameController::HoarderDropItem(Vec2 position) { DropOneOfLevel(position); }

// By weight, among those that are of use now.
void GameController::DropOneOfLevel(Vec2 position) {
    auto isOfUse = [this](const std::string& name) {
        if (name == "ItemGunUpgrade" && playerShip && playerShip->currentPowerUp >= playerShip->maxPowerUp)
            return false;
        if (name == "ItemShield" && playerShip && playerShip->shielding) return false;
        return std::ranges::none_of(items, [&](const Item* item) { return item->itemName == name; });
    };
    std::vector<std::pair<int, const std::string*>> upTo;   // the sum of the weights so far
    int total = 0;
    for (const LevelDropItem& item : levelDropItems) {
        if (!isOfUse(item.itemName)) continue;
        total += static_cast<int>(item.dropRate);
        upTo.emplace_back(total, &item.itemName);
    }
    int ticket = Random::rules.Whole(0, total);
    auto drawn = std::ranges::find_if(upTo, [&](const auto& item) { return item.first > ticket; });
    if (drawn != upTo.end()) Drop(*drawn->second, position);
}

void GameController::DropGold(BaseEnemy* enemy, Vec2 position) {
    if (isTestShip()) return;
    auto dropCoin = [&](int size, int value) {
        auto* coin = dynamic_cast<Coin*>(Drop("Coin" + std::to_string(size), position));
        if (!coin) return;
        coin->itemName = "Coin";
        coin->coinValue = value;
    };
    int gold = std::exchange(enemy->goldCarry, 0);
    int size = static_cast<int>(Static::CoinValues.size());
    for (int value : Static::CoinValues) {
        for (; gold >= value; gold -= value) dropCoin(size, value);
        --size;
    }
    if (gold > 0) dropCoin(1, gold);
    if (enemy->enemyType != EnemyType::Boss) return;
    for (int count = 0; count < coinsOfBoss; ++count) dropCoin(1, 1);
}

void GameController::CheckDropItemWhenEnemyDie(Vec2 position) {
    ++killedEnemyCount;
    const auto& drops = CurrentGameWave().dropPowerUpWhen;
    auto found = drops.find(killedEnemyCount);
    if (found == drops.end()) return;
    for (const std::string& name : found->second) Drop(name, position);
}
