// How a wave's enemies enter, and what starts once they are in position.

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "game/battle/waves/wave_controller.h"
#include "game/data/static.h"
#include "platform/base/log.h"

namespace {

constexpr float appearTime = 0.1f;   // s, for enemies without an entry path
constexpr float trailTime = 0.18f;   // s for a leap's trail to catch up

void SetColliderEnabled(const BaseEnemy& enemy, bool on) {
    // An enemy may have no box collider; it then stays as it is.
    if (enemy.boxCollider) enemy.boxCollider->SetEnabled(on);
}

// True if it attacks without commands from the wave.
bool AttacksOnItsOwn(const BaseEnemy& enemy) {
    return enemy.enemyType == EnemyType::Boss || enemy.enemyType == EnemyType::MiniBoss ||
           enemy.enemyType == EnemyType::Elite;
}

}   // namespace

void WaveController::SpawnEnemy(BaseEnemy* baseEnemy, const EnemySlot& slot) {
    StartCoroutine(SpawnEnemy(0, baseEnemy, slot));
}

// The enemy and slot are taken by value because the coroutine outlives the call: the Ref can be
// tested after a wait, and the slot copy stays valid if the enemy's own slot changes. The path
// must have at least one point.
Coroutine WaveController::SpawnEnemy(float spawnDelay, Ref<BaseEnemy> baseEnemy, EnemySlot slot) {
    Node* node = baseEnemy->GetNode();
    // Cleared before the delay, so that an enemy still waiting to enter keeps the wave from
    // counting as in position.
    baseEnemy->atEndPoint = false;
    node->SetParent(enemyContainer);
    node->SetLocalPosition(slot.enemyPath.front());
    if (spawnDelay > 0) co_await Seconds{spawnDelay};
    if (!baseEnemy) co_return;
    node->SetActive(true);
    SetColliderEnabled(*baseEnemy, true);
    if (slot.enemyPath.size() > 1) {
        FollowPath(baseEnemy, slot, &WaveController::EnemyReachEndPoint);
    } else {
        // A single point leaves nothing to fly along. EnemyReachEndPoint tests for null itself, so
        // no check is needed after this wait.
        co_await Seconds{appearTime};
        EnemyReachEndPoint(baseEnemy);
    }
}

// Jumps to the path's second point with its collider disabled, then follows the rest.
Coroutine WaveController::EnemyLeap(float spawnDelay, Ref<BaseEnemy> baseEnemy, EnemySlot slot, bool useLeapTrail) {
    Node* node = baseEnemy->GetNode();
    baseEnemy->atEndPoint = false;
    node->SetParent(enemyContainer);
    node->SetLocalPosition(slot.enemyPath.front());
    if (spawnDelay > 0) co_await RealSeconds{spawnDelay};
    if (!baseEnemy) co_return;
    node->SetActive(true);
    Ref<Node> trail = useLeapTrail ? Pooling::Instance().SpawnObject("EnemyLeapTrail", "EnemyEntry/") : nullptr;
    if (trail) trail->SetParent(node, Node::Keep::Local);
    if (trail) trail->SetLocalPosition({});
    SetColliderEnabled(*baseEnemy, false);
    // A path of one point has no second one; the index then stays 0 and the enemy lands where it
    // started.
    Vec2 landing = slot.enemyPath[std::min<size_t>(1, slot.enemyPath.size() - 1)];
    float speed = useLeapTrail ? Static::leapSpeed : FlightSpeed(slot);
    co_await TweenLocalPosition(node, landing, TweenDuration::FromSpeed(speed), {.ease = Ease::Linear});
    if (!baseEnemy) co_return;
    SetColliderEnabled(*baseEnemy, true);
    if (trail) {
        co_await Seconds{trailTime};
        Pooling::Instance().ReturnObject(trail);
        if (!baseEnemy) co_return;
    }
    // With two points or fewer the landing point is already the end of the path.
    if (slot.enemyPath.size() <= 2) {
        EnemyReachEndPoint(baseEnemy);
        co_return;
    }
    // Drops the start of the leap, so that the flight begins at the landing point: A, B, C, D
    // becomes B, C, D. This changes only the coroutine's copy.
    slot.enemyPath.erase(slot.enemyPath.begin());
    slot.spawnDelay = 0;
    // LoopPath and CheckLoopEnemy read the slot from the enemy. Storing the shortened one makes
    // them repeat the path without the leap or the spawn delay.
    baseEnemy->enemySlot = slot;
    bool circles = slot.entryType == EntryType::InLoopEntry &&
                   (wave.waveType == WaveType::Free || wave.waveType == WaveType::Floating);
    if (circles) {
        LoopPath(baseEnemy);
        // A circling enemy never comes to rest, so it is reported as arrived as soon as its first
        // lap starts. Otherwise the others would wait for it forever in CheckLoopEnemy.
        EnemyReachEndPoint(baseEnemy);
    } else {
        FollowPath(baseEnemy, slot, &WaveController::EnemyReachEndPoint);
    }
}

void WaveController::FollowPath(BaseEnemy* enemy, const EnemySlot& slot, void (WaveController::*arrived)(BaseEnemy*)) {
    // Holds a Ref, not a plain pointer, because the enemy may be removed during the flight.
    auto then = [this, arrived, enemy = Ref<BaseEnemy>(enemy)] { (this->*arrived)(enemy); };
    TweenPath(enemy->GetNode(), slot.enemyPath, TweenDuration::FromSpeed(FlightSpeed(slot)),
              {.curve = slot.pathType, .local = true}, {.ease = Ease::Linear, .onComplete = then});
}

// Repeats the path until the enemy is removed.
void WaveController::LoopPath(BaseEnemy* baseEnemy) {
    // Passes itself as the arrival handler, so each lap starts the next. Slot and speed are read
    // anew per lap; a changed formationSpeed takes effect from the following one.
    FollowPath(baseEnemy, baseEnemy->enemySlot, &WaveController::LoopPath);
}

// Marks the enemy as arrived and lets the formation's wave type decide what follows: wait for the
// rest, loop, leave, float, or attack at once. The formation must be set by then.
void WaveController::EnemyReachEndPoint(BaseEnemy* baseEnemy) {
    if (!baseEnemy) return;
    baseEnemy->atEndPoint = true;
    const EnemySlot& slot = baseEnemy->enemySlot;
    bool circles = slot.entryType == EntryType::InLoopEntry;
    switch (formation->waveType) {
        case WaveType::Formation:
        case WaveType::Elite:
        case WaveType::Stalk: CheckIsAllEnemyAtEndPoint(); break;
        case WaveType::Free:
        case WaveType::Meteor:
            if (circles && formation->waveType == WaveType::Free) {
                CheckLoopEnemy();
            } else if (formation->looping) {
                // Goes back to the start and waits there; CheckLoopEnemy sends it off again when
                // the rest have arrived too.
                baseEnemy->GetNode()->SetLocalPosition(slot.enemyPath.front());
                CheckLoopEnemy();
            } else {
                // Without looping, the end of the path is where the enemy leaves the wave.
                GameController::Instance()->RemoveEnemy(baseEnemy, false, true);
            }
            break;
        case WaveType::Boss:
            LogDebug("boss StartSelfBehavior");
            StartSelfBehavior(baseEnemy);
            break;
        case WaveType::MiniBoss: StartSelfBehavior(baseEnemy); break;
        case WaveType::Floating:
            if (!circles) baseEnemy->Floating(slot.floatSpeed);
            break;
        case WaveType::Sequence:
            if (AttacksOnItsOwn(*baseEnemy)) StartSelfBehavior(baseEnemy);
            break;
    }
}

void WaveController::EnemyDie(BaseEnemy*, bool checkMove) {
    // It may have been the last one still entering.
    if (!waveAtPhaseTwo && checkMove) CheckIsAllEnemyAtEndPoint();
}

void WaveController::CheckIsAllEnemyAtEndPoint() {
    const auto& enemies = GameController::Instance()->Enemies();
    // all_of is true for an empty list, so the explicit test keeps a wave without enemies from
    // entering phase two.
    if (enemies.empty() || !std::ranges::all_of(enemies, &BaseEnemy::atEndPoint)) return;
    // Set before the call, so that an enemy dying while phase two starts doesn't make EnemyDie
    // start it again.
    waveAtPhaseTwo = true;
    FormationPhaseTwo();
}

void WaveController::CheckLoopEnemy() {
    bool loops = formation && formation->looping &&
                 (formation->waveType == WaveType::Free || formation->waveType == WaveType::Meteor);
    const auto& enemies = GameController::Instance()->Enemies();
    if (!loops || !std::ranges::all_of(enemies, &BaseEnemy::atEndPoint)) return;
    // Iterates over a copy, so that changes to the controller's list during the restarts can't
    // invalidate the loop.
    for (BaseEnemy* enemy : std::vector(enemies)) {
        const EnemySlot& slot = enemy->enemySlot;
        // Enemies in a loop entry are still circling under LoopPath; a second flight would compete
        // with that one.
        if (slot.entryType != EntryType::InLoopEntry) StartCoroutine(SpawnEnemy(slot.spawnDelay, enemy, slot));
    }
}

// Phase two

void WaveController::FormationPhaseTwo() {
    StartMoving();
    const auto& enemies = GameController::Instance()->Enemies();
    // Starting one enemy's behavior may remove another. The copied Refs keep the iteration valid
    // and show which enemies are gone.
    for (BaseEnemy* enemy : std::vector<Ref<BaseEnemy>>(enemies.begin(), enemies.end())) {
        // The hoarder is matched by name, since AttacksOnItsOwn only looks at the enemy type.
        if (enemy && (AttacksOnItsOwn(*enemy) || enemy->enemyName == "Hoarder")) StartSelfBehavior(enemy);
    }
    StartBehaviors();
}

// Unlike FormationPhaseTwo, starts no self behavior. In a Sequence wave EnemyReachEndPoint does
// that for each enemy as it arrives.
void WaveController::FormationSequenceStart() {
    StartMoving();
    StartBehaviors();
}

void WaveController::StartSelfBehavior(BaseEnemy* enemy) {
    // Arrival and phase two can both ask for the same enemy; the list lets only the first request
    // through.
    if (std::ranges::find(selfBehaviorStarted, enemy, &Ref<BaseEnemy>::Get) != selfBehaviorStarted.end()) return;
    selfBehaviorStarted.emplace_back(enemy);
    enemy->StartSelfBehavior();
}
