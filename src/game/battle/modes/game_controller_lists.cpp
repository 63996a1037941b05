// The battle's lists of enemies, enemy bullets and pickups, and the drop rules.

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
#include "platform/base/log.h"
#include "platform/collision/layers.h"

namespace {

constexpr float noDropFraction = 0.2f;       // the last fraction of a wave drops no random power-ups
constexpr size_t maxItems = 1;               // no random drops while more than this are on screen
constexpr int bossBonusCoins = 7;            // extra coins, each worth 1
constexpr Vec2 wavePowerUpPosition{0, -2};   // where a wave's opening power-up appears

}   // namespace

// Enemies

void GameController::AddEnemy(BaseEnemy* enemy) { enemies.push_back(enemy); }

void GameController::RemoveEnemy(BaseEnemy* enemy, bool killed, bool checkMove) {
    // Read before the node goes back to the pool, where its position may change.
    Vec2 position = enemy->GetNode()->WorldPosition();
    DespawnEnemy(enemy, killed);
    // An enemy that is no longer listed is still despawned, but it gives no second reward and
    // can't end the wave again.
    if (!std::erase(enemies, enemy)) return;
    lastRemoval = position;
    if (killed) {
        // A hoarder drops an item without a chance roll, and DropGold isn't called for it.
        if (enemy->GetNode()->name == "Hoarder") {
            HoarderDropItem(position);
            ++killedHoarder;
        } else {
            DropItem(enemy, position);
            DropGold(enemy, position);
        }
        // Hoarders count as kills here too, so they advance the wave's scheduled drops.
        CheckDropItemWhenEnemyDie(position);
    }
    WaveController* waves = WaveController::Instance();
    if (waves) {
        // Both calls come before the test for an empty list, so an enemy that they add keeps the
        // wave going.
        waves->EnemyDie(enemy, checkMove);
        waves->CheckLoopEnemy();
    }
    // Enemies summoned after the wave has ended must not end it again.
    if (enemies.empty() && (!waves || waves->IsRunning())) PostEvent(EventID::WaveEnd);
}

void GameController::DespawnEnemy(BaseEnemy* enemy, bool killed) {
    // A tween left running would go on moving the node after the pool has handed it out again.
    Tweens::StopAll(*enemy->GetNode());
    enemy->Die(killed);
    Pooling::Instance().ReturnObject(enemy->GetNode());
}

void GameController::ClearAllEnemy() {
    while (!enemies.empty()) {
        BaseEnemy* enemy = enemies.back();
        // Taken off the list before it dies, so the loop stays valid even if Die changes the list.
        enemies.pop_back();
        DespawnEnemy(enemy, false);
    }
}

void GameController::ClearAllEnemyCheckWaveEnd() {
    // Works on a copy, newest first, because RemoveEnemy changes the list. Removing one enemy may
    // also destroy another, whose Ref is then null and is skipped.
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
    // Squared distances give the same order without a square root. Enemies at equal distance stay
    // in spawn order.
    std::ranges::stable_sort(found, {}, [origin = source->WorldPosition()](const Node* enemy) {
        return (enemy->WorldPosition() - origin).SquaredLength();
    });
    return found;
}

Node* GameController::EnemyNearestToObject(const Node* source) const {
    return EnemyNearestToObjectExcept(source, nullptr);
}

Node* GameController::EnemyNearestToObject(const Node* source, float distance) const {
    Node* found = EnemyNearestToObject(source);
    // The limit itself is still in range. If the nearest enemy is too far away, so are all others,
    // and no further search is needed.
    bool near = found && (found->WorldPosition() - source->WorldPosition()).SquaredLength() <= distance * distance;
    return near ? found : nullptr;
}

Node* GameController::EnemyNearestToObjectExcept(const Node* source, const Node* currentTarget) const {
    Node* nearest = nullptr;
    float nearestDistance = 0;
    for (BaseEnemy* enemy : enemies) {
        Node* node = enemy->GetNode();
        if (!enemy->inScreen || node == currentTarget) continue;
        float distance = (node->WorldPosition() - source->WorldPosition()).SquaredLength();
        // At equal distance the enemy that spawned first is kept, as in the sorted list.
        if (nearest && distance >= nearestDistance) continue;
        nearest = node;
        nearestDistance = distance;
    }
    return nearest;
}

// Enemy bullets

void GameController::AddEnemyBullet(Bullet* bullet) {
    static const LayerMask enemyShots{"EnemyBullet", "EnemyCollisionBullet"};
    const Node& node = *bullet->GetNode();
    // Only reports the wrong setup. The bullet is listed all the same, so that it can be removed
    // like the others.
    if (node.tag != "Bullet" || !enemyShots.Has(node.layer))
        LogError(node.name + " can't hit the ship: it needs the tag Bullet and the layer EnemyBullet");
    enemyBullets.push_back(bullet);
}

void GameController::RemoveEnemyBullet(Bullet* bullet) {
    std::erase(enemyBullets, bullet);
    RemoveBullet(bullet);
}

void GameController::RemoveBullet(Bullet* bullet) { Pooling::Instance().ReturnBullet(bullet); }

// Pickups and coins

void GameController::AddDropItem(Item* item) { items.push_back(item); }

void GameController::RemoveDropItem(Item* item) {
    std::erase(items, item);
    // The magnet has to let go before the node is pooled, or it would hold on to an object that
    // may be reused.
    if (playerShip && playerShip->magnet) playerShip->magnet->RemoveItem(item);
    Pooling::Instance().ReturnObject(item->GetNode());
}

// The chance of a drop grows with each physics step until DropItem resets it.
void GameController::FixedUpdate() { currentPowerUpDropRate += powerupDropRateIncreasePerSec; }

void GameController::SetDropRate(float defaultRate, float increasePerSec) {
    basePowerUpDropRate = defaultPowerUpDropRate = currentPowerUpDropRate = defaultRate;
    // Converts the rate to one physics step, the unit that FixedUpdate adds. With a default of 5
    // and 4 per second, the rate is 45 after ten seconds without a drop.
    powerupDropRateIncreasePerSec = increasePerSec * Time::step;
}

Item* GameController::Drop(const std::string& name, Vec2 position) {
    Node* node = Pooling::Instance().SpawnObject(name, position, true, "Items/");
    Item* item = node ? node->Get<Item>() : nullptr;
    if (!item) return nullptr;
    item->InititalScatter();
    // DropRandomItem compares this name to avoid a second item of the same kind on screen.
    item->itemName = name;
    AddDropItem(item);
    return item;
}

void GameController::DropCertainItem(const std::string& name) { Drop(name, wavePowerUpPosition); }

void GameController::DropItem(BaseEnemy* enemy, Vec2 position) {
    bool isBoss = enemy->enemyType == EnemyType::Boss || enemy->enemyType == EnemyType::MiniBoss;
    // The dead enemy is already off the list. In a wave of 20 the limit is 4, so nothing drops
    // once 4 or fewer are left. Bosses are exempt, but still have to pass the roll below.
    if (!isBoss && CurrentGameWave().enemies.size() * noDropFraction >= enemies.size()) return;
    int roll = Random::gameplay.Int(0, 100);
    // A rate of 30 with a multiplier of 1.5 drops on rolls below 45. Coins are in the item list
    // too, so two of them on screen already block a drop.
    if (currentPowerUpDropRate * dynamicDifBonusMod <= roll || items.size() > maxItems) return;
    DropRandomItem(position);
    // Only this random drop resets the rate. Hoarders and scheduled drops leave it alone.
    currentPowerUpDropRate = defaultPowerUpDropRate;
}

void GameController::HoarderDropItem(Vec2 position) { DropRandomItem(position); }

// Weighted random choice among the items that are currently useful.
void GameController::DropRandomItem(Vec2 position) {
    auto isUseful = [this](const std::string& name) {
        if (name == "ItemGunUpgrade" && playerShip && playerShip->currentPowerUp >= playerShip->maxPowerUp)
            return false;
        if (name == "ItemShield" && playerShip && playerShip->shielding) return false;
        return std::ranges::none_of(items, [&](const Item* item) { return item->itemName == name; });
    };
    std::vector<std::pair<int, const std::string*>> cumulative;   // running total of the weights
    int total = 0;
    for (const LevelDropItem& item : levelDropItems) {
        if (!isUseful(item.itemName)) continue;
        // Fractions are cut off, so an item with a weight below 1 is never chosen.
        total += static_cast<int>(item.dropRate);
        cumulative.emplace_back(total, &item.itemName);
    }
    int roll = Random::gameplay.Int(0, total);
    // Weights of 10, 30 and 60 give totals of 10, 40 and 100. A roll of 25 picks the second item,
    // the first whose total is higher. If no item is useful, the list is empty and nothing drops.
    auto chosen = std::ranges::find_if(cumulative, [&](const auto& item) { return item.first > roll; });
    if (chosen != cumulative.end()) Drop(*chosen->second, position);
}

void GameController::DropGold(BaseEnemy* enemy, Vec2 position) {
    if (isTestShip()) return;
    auto dropCoin = [&](int size, int value) {
        auto* coin = dynamic_cast<Coin*>(Drop("Coin" + std::to_string(size), position));
        if (!coin) return;
        // Replaces the name with its size number, so coins of all sizes share one name.
        coin->itemName = "Coin";
        coin->coinValue = value;
    };
    // Empties the enemy's purse, so that the same gold can't be paid twice.
    int gold = std::exchange(enemy->goldCarry, 0);
    int size = static_cast<int>(Static::CoinValues.size());
    // Expects the values from largest to smallest, all above zero, or the inner loop would never
    // end. With values of 25, 5 and 1, 37 gold becomes one Coin3, two Coin2 and two Coin1.
    for (int value : Static::CoinValues) {
        for (; gold >= value; gold -= value) dropCoin(size, value);
        --size;
    }
    // What is left is less than the smallest value, and goes into one small coin.
    if (gold > 0) dropCoin(1, gold);
    if (enemy->enemyType != EnemyType::Boss) return;
    for (int count = 0; count < bossBonusCoins; ++count) dropCoin(1, 1);
}

void GameController::CheckDropItemWhenEnemyDie(Vec2 position) {
    // Counted before the lookup, so the first kill is number 1, as in the level data. These drops
    // ignore the chance roll and the limit on items.
    ++killedEnemyCount;
    const auto& drops = CurrentGameWave().dropPowerUpWhen;
    auto found = drops.find(killedEnemyCount);
    if (found == drops.end()) return;
    for (const std::string& name : found->second) Drop(name, position);
}
