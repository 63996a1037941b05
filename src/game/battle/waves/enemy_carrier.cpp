/*
 * Lets a pooled carrier release groups of enemies through a portal. Init must run first because it
 * empties the groups, then AddEnemy fills them, then Spawn starts the timed sequence. PortalAction
 * runs one SpawnEnemy coroutine per group in parallel and keeps the portal open for the slowest.
 * Each enemy leaves through ReleaseEnemy, which hands it to the WaveController, and the carrier
 * finally returns to the pool.
 */
#include "game/battle/waves/enemy_carrier.h"

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/pooling.h"
#include "game/battle/waves/wave_controller.h"
#include "platform/animation/animator.h"
#include "platform/base/log.h"

COMPONENT(EnemyCarrier)

namespace {

constexpr float startScale = 0.3f;   // of an emerging enemy
constexpr float growTime = 0.3f;     // s

}   // namespace

void EnemyCarrier::Init(const Entry& entry, float checkPointDelay) {
    portal->SetActive(false);
    carrierEntryType = entry.carrierEntryType;
    spawnLocationEnum = entry.spawnLocationEnum;
    startPosition = entry.startPosition;
    spawnPosition = entry.spawnPosition;
    useCustomPosition = entry.useCustomPosition;
    this->checkPointDelay = checkPointDelay;
    spawnDelay = entry.spawnDelay;
    flySpeed = entry.flySpeed;
    entryGroups.clear();
    for (const Entry::EntryGroup& group : entry.entryGroups) {
        entryGroups.push_back({group.groupDelay, group.enemySpawnDelay});
    }
    GetNode()->SetWorldPosition(startPosition);
}

bool EnemyCarrier::AddEnemy(BaseEnemy* baseEnemy, const EnemySlot& enemySlot, int groupIndex) {
    if (carrierEntryType != CarrierEntry::Portal) {
        LogError("only portal carriers are supported; " + baseEnemy->enemyName + " enters without one");
        return false;
    }
    if (groupIndex < 0 || groupIndex >= static_cast<int>(entryGroups.size())) return false;
    EntryGroup& group = entryGroups[static_cast<size_t>(groupIndex)];
    group.carryEnemies.emplace_back(baseEnemy);
    group.enemySlots.push_back(enemySlot);
    return true;
}

// A carrier that is not a portal has accepted no enemies, so it goes straight back to the pool.
void EnemyCarrier::Spawn() {
    if (carrierEntryType == CarrierEntry::Portal) StartCoroutine(PortalAction(spawnDelay + checkPointDelay));
    else Pooling::Instance().ReturnObject(GetNode());
}

Coroutine EnemyCarrier::PortalAction(float delay) {
    auto* animator = portal->Get<Animator>();
    co_await Seconds{delay};
    GetNode()->SetWorldPosition(spawnPosition);
    portal->SetActive(true);
    co_await Seconds{animator->Length("Open")};
    float time = 0;   // duration of the slowest group
    for (const EntryGroup& group : entryGroups) {
        StartCoroutine(SpawnEnemy(group));
        // With a group delay of 1 s, a spawn delay of 0.5 s and 4 enemies this gives 3 s. The last
        // enemy leaves at 2.5 s, so the portal closes one spawn delay after it.
        time = std::max(time, group.groupDelay + group.enemySpawnDelay * static_cast<float>(group.carryEnemies.size()));
    }
    co_await Seconds{time};
    animator->Trigger("Close");
    co_await Seconds{animator->Length("Close")};
    portal->SetActive(false);
    Pooling::Instance().ReturnObject(GetNode());
}

// Takes the group by value, so the coroutine keeps its own lists even if Init clears entryGroups.
// An enemy that is gone is skipped but still uses up its pause.
Coroutine EnemyCarrier::SpawnEnemy(EntryGroup entryGroup) {
    co_await Seconds{entryGroup.groupDelay};
    for (size_t index = 0; index < entryGroup.carryEnemies.size(); ++index) {
        if (BaseEnemy* enemy = entryGroup.carryEnemies[index]) ReleaseEnemy(*enemy, entryGroup.enemySlots[index]);
        co_await Seconds{entryGroup.enemySpawnDelay};
    }
}

void EnemyCarrier::ReleaseEnemy(BaseEnemy& enemy, EnemySlot slot) {
    WaveController& waves = *WaveController::Instance();
    // The path must start at the portal, in the container's local coordinates. Only this copy of
    // the slot changes.
    slot.enemyPath.front() = waves.enemyContainer->ToLocal(GetNode()->WorldPosition());
    waves.SpawnEnemy(&enemy, slot);
    Vec2 scale = enemy.GetNode()->LocalScale();
    enemy.GetNode()->SetLocalScale(scale * startScale);
    TweenLocalScale(enemy.GetNode(), scale, growTime);
}
