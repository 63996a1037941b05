// A wave's start, its growing difficulty and its end.

#include "game/battle/waves/wave_controller.h"

#include <cstdio>

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/enemies/hazards/obstacle.h"
#include "game/battle/hud/ui_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "game/battle/waves/enemy_carrier.h"
#include "game/battle/waves/wave_attack.h"
#include "game/battle/waves/wave_dive.h"
#include "game/battle/waves/wave_free_shooting.h"
#include "game/battle/waves/wave_stalk.h"
#include "game/core/event_dispatcher.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "platform/base/log.h"

COMPONENT(WaveController)

namespace {

constexpr float goldCarrierFraction = 0.3f;   // fraction of the creeps that carry gold
constexpr float difficultyStep = 1.15f;       // multiplier per step when a wave takes too long
constexpr float stepTime = 2;                 // s

// Several behaviour types share one component; returns its key in waveBehaviors.
BehaviorType BehaviorKey(BehaviorType type) {
    // Types that share a key must also share a component class, because GetOrAddBehavior casts by
    // it.
    switch (type) {
        case BehaviorType::SDive:
        case BehaviorType::ODive:
        case BehaviorType::MassDive: return BehaviorType::Dive;
        case BehaviorType::AimShooting: return BehaviorType::Shoot;
        default: return type;
    }
}

// Returns the first boss or mini boss in the list, or null if there is none.
BaseEnemy* FindBoss() {
    for (BaseEnemy* enemy : GameController::Instance()->Enemies()) {
        if (enemy->enemyType == EnemyType::Boss || enemy->enemyType == EnemyType::MiniBoss) return enemy;
    }
    return nullptr;
}

void ShowDifficultyWarning(bool on) {
    if (UIInGame::Instance()) UIInGame::Instance()->WarningUI(on);
}

}   // namespace

// Spawns everything the wave needs and then sets up its behaviours. Calls are ignored while a wave
// is running; OnWaveEnd clears the flag that blocks them.
void WaveController::StartWave(GameWave newWave) {
    if (std::exchange(waveStarted, true)) return;
    wave = std::move(newWave);
    // A separate copy, so it keeps the starting difficulty while the controller's own wave gets
    // harder.
    Static::flags.GAME_WAVE_CURRENT = std::make_shared<GameWave>(wave);
    mobBehaviorDifficult = wave.mobDifficult;
    waveAtPhaseTwo = false;
    selfBehaviorStarted.clear();
    enemyContainer->SetWorldPosition({});
    FindFormation();

    // Carriers have to exist before the enemies, which are loaded into their groups, and may open
    // only after that, since the portal's opening time is computed from the loaded groups.
    Carriers carriers = SpawnCarriers();
    SpawnEnemies(carriers);
    for (EnemyCarrier* carrier : carriers) {
        if (carrier) carrier->Spawn();
    }
    SpawnObstacles();
    // A missing boss must not hand the player a victory.
    if (IsFight(wave.waveType) && !FindBoss()) {
        LogError("the wave of " + wave.formationName + " has no boss");
        return GameController::Instance()->LeaveBattle();
    }
    // In a fight this uses the boss without a null check, so it must stay behind the check above.
    DistributeGold();
    GameController::Instance()->StartWave();
    SetUpBehaviors();
    if (wave.waveType == WaveType::Sequence) FormationSequenceStart();

    // Enemies are registered before they fly in, so an empty list means that none could be
    // created, not that they are still waiting.
    if (!GameController::Instance()->Enemies().empty()) return;
    LogError("no enemies in the wave of " + wave.formationName);
    PostEvent(EventID::WaveEnd);
}

// Leaves `formation` non-null in every case, because the spawning methods use it without a check.
// The fallback is static so that the pointer stays valid.
void WaveController::FindFormation() {
    static const Formation emptyFormation;
    formation = GameData::Instance()->formations.Find(wave.formationName);
    if (formation) return;
    LogError("unknown formation \"" + wave.formationName + "\"");
    formation = &emptyFormation;
}

// Only floating waves wait for check points. With delays of 0 and 4 s, check point 1 gives 4 s,
// while check point 2 or -1 gives none. Negative delays count as 0.
float WaveController::CheckPointDelay(WaveType type, int checkPoint) const {
    const std::vector<float>& delays = formation->spawnCheckPoints;
    bool hasDelay = type == WaveType::Floating && checkPoint >= 0 && checkPoint < static_cast<int>(delays.size());
    return hasDelay ? std::max(delays[static_cast<size_t>(checkPoint)], 0.0f) : 0;
}

WaveController::Carriers WaveController::SpawnCarriers() {
    Carriers carriers;
    for (const Entry& entry : formation->carrierEntries) {
        Node* node = Pooling::Instance().SpawnObject("EnemyCarrier", "EnemyEntry/");
        // A failed spawn still takes a place in the list, so that the indexes keep matching the
        // carrier numbers in the slots' entry ids.
        carriers.push_back(node ? node->Get<EnemyCarrier>() : nullptr);
        if (!carriers.back()) continue;
        // Stays -1 if the id isn't a number, which means no delay.
        int checkPoint = -1;
        std::sscanf(entry.spawnCheckPointId.c_str(), "%d", &checkPoint);
        node->SetParent(carrierEntryContainer);
        carriers.back()->Init(entry, CheckPointDelay(formation->waveType, checkPoint));
    }
    return carriers;
}

// Takes each enemy from the pool, prepares it and starts its entry. Enemies and slots are read by
// the same index, and each slot needs at least one path point. An enemy that can't be spawned is
// skipped.
void WaveController::SpawnEnemies(const Carriers& carriers) {
    float hoarderGold = wave.hoarderGold;   // the first hoarder gets all of it
    for (size_t index = 0; index < wave.enemies.size(); ++index) {
        const Enemy& record = wave.enemies[index];
        const EnemySlot& slot = wave.enemySlots[index];
        Node* node = Pooling::Instance().SpawnEnemy(record.enemyName, false);
        BaseEnemy* enemy = node ? node->Get<BaseEnemy>() : nullptr;
        if (!enemy) continue;
        node->SetWorldPosition(slot.enemyPath.front());
        enemy->enemyName = record.enemyName;
        enemy->Init(record, slot);
        enemy->SetProp(record, wave.mobDifficult, slot, GameData::Instance()->difficultScaling);
        enemy->isDoingSomething = false;   // may be left over from its previous life
        if (enemy->enemyName == "Hoarder") enemy->goldCarry = static_cast<int>(std::exchange(hoarderGold, 0));
        // Registered before its entry begins, so that it counts as part of the wave during its
        // delay.
        GameController::Instance()->AddEnemy(enemy);
        StartEntry(enemy, slot, carriers);
    }
}

void WaveController::StartEntry(BaseEnemy* enemy, const EnemySlot& slot, const Carriers& carriers) {
    // The check point's delay and the slot's own add up: 4 s and 0.5 s give 4.5 s. A carried enemy
    // doesn't use this sum; its carrier's delays apply instead.
    float delay = CheckPointDelay(wave.waveType, slot.spawnCheckPointId) + slot.spawnDelay;
    if (slot.entryType == EntryType::LeapEntry || slot.entryType == EntryType::InLoopEntry) {
        StartCoroutine(EnemyLeap(delay, enemy, slot, slot.entryType == EntryType::LeapEntry));
        return;
    }
    size_t carrier = 0;
    int group = 0;
    // The id "1.0" means carrier 1, group 0. The order matters: the number is parsed, then checked
    // against the list, then the carrier against null. AddEnemy comes last because it takes the
    // enemy on; if it refuses, the enemy flies in by itself.
    bool isCarried = slot.entryType == EntryType::CarrierEntry &&
                     std::sscanf(slot.entryId.c_str(), "%zu.%d", &carrier, &group) == 2 && carrier < carriers.size() &&
                     carriers[carrier] && carriers[carrier]->AddEnemy(enemy, slot, group);
    if (!isCarried) StartCoroutine(SpawnEnemy(delay, enemy, slot));
}

void WaveController::SpawnObstacles() {
    for (const ObstacleObject& record : formation->obstacleObjects) {
        Node* node = Pooling::Instance().SpawnObject("Obstacle", "Obstacles/");
        auto* obstacle = node ? node->Get<Obstacle>() : nullptr;
        if (!obstacle) continue;
        node->SetParent(obstacleContainer);
        obstacle->Init(record, wave.waveDifficult);
        obstacle->FallingDown(wave.waveType == WaveType::Floating);
    }
}

// In a boss wave the boss gets all the gold and is spawned here. Otherwise the elites and some creeps split it.
void WaveController::DistributeGold() {
    std::vector<BaseEnemy*> carriers, elites;
    const auto& enemies = GameController::Instance()->Enemies();
    if (IsFight(wave.waveType)) {
        BaseEnemy* boss = FindBoss();
        boss->goldCarry = static_cast<int>(wave.waveGold);
        boss->StartBossFight();
        return;
    }
    for (BaseEnemy* enemy : enemies) {
        if (enemy->enemyType == EnemyType::Elite) elites.push_back(enemy);
        else if (enemy->enemyName != "Hoarder") carriers.push_back(enemy);
    }
    Random::gameplay.Shuffle(carriers);
    // With 14 enemies, 2 of them elites, 12 * 0.3 = 3.6 gives 3 random carriers, and the elites
    // make it 5. Hoarders count here but aren't in the list, hence the minimum below, which keeps
    // the resize from adding null pointers.
    auto count = static_cast<size_t>(static_cast<float>(enemies.size() - elites.size()) * goldCarrierFraction);
    carriers.resize(std::min(count, carriers.size()));
    carriers.insert(carriers.end(), elites.begin(), elites.end());
    for (BaseEnemy* enemy : carriers) {
        // Rounded down: 103 gold among 5 carriers gives 20 each. Without carriers the loop doesn't
        // run, so there is no division by zero.
        enemy->goldCarry = static_cast<int>(wave.waveGold / static_cast<float>(carriers.size()));
    }
}

// Behaviours

void WaveController::SetUpBehaviors() {
    // The dive component outlives the wave and SetUpBehavior appends to this list, so types from
    // the previous wave would otherwise remain.
    if (auto* dive = static_cast<WaveDive*>(FindBehavior(BehaviorType::Dive))) dive->diveTypes.clear();
    for (BehaviorType type : wave.behaviorTypes) {
        SetUpBehavior(type);
        // Has to follow the setup, which creates the component that this looks up.
        ApplySkillRate(type);
    }
    // Free-flying enemies shoot from the start.
    bool startsNow = wave.waveType == WaveType::Free &&
                     std::ranges::find(wave.behaviorTypes, BehaviorType::FreeShooting) != wave.behaviorTypes.end();
    // Needs no null check, since the loop above has created the component for every listed type.
    if (startsNow) FindBehavior(BehaviorType::FreeShooting)->StartWaveBehavior();
}

void WaveController::SetUpBehavior(BehaviorType type) {
    switch (type) {
        case BehaviorType::Dive:
        case BehaviorType::SDive:
        case BehaviorType::ODive:
        case BehaviorType::MassDive: GetOrAddBehavior<WaveDive>(type)->diveTypes.push_back(type); break;
        case BehaviorType::Stalk: GetOrAddBehavior<WaveStalk>(type); break;
        case BehaviorType::Shoot: GetOrAddBehavior<WaveAttack>(type); break;
        // Shares its component with Shoot, so a wave that lists both aims all its shots.
        case BehaviorType::AimShooting: GetOrAddBehavior<WaveAttack>(type)->aimShooting = true; break;
        case BehaviorType::FreeShooting: GetOrAddBehavior<WaveFreeShooting>(type); break;
        default: break;
    }
}

template <class Behavior>
Behavior* WaveController::GetOrAddBehavior(BehaviorType type) {
    // A reference into the map, so that assigning a new component also stores it for later waves.
    WaveBehavior*& behavior = waveBehaviors[BehaviorKey(type)];
    if (!behavior) behavior = GetNode()->Add<Behavior>();
    behavior->SetEnabled(true);
    return static_cast<Behavior*>(behavior);
}

WaveBehavior* WaveController::FindBehavior(BehaviorType type) const {
    // Uses find rather than the index operator, which would add a null entry that OnWaveEnd would
    // then dereference.
    auto found = waveBehaviors.find(BehaviorKey(type));
    return found == waveBehaviors.end() ? nullptr : found->second;
}

void WaveController::ApplySkillRate(BehaviorType type) {
    WaveBehavior* behavior = FindBehavior(type);
    // Types that SetUpBehavior ignores have no component and are skipped.
    if (behavior)
        behavior->SetSkillRate(wave.mobDifficult, GameData::Instance()->difficultScaling, wave.behaviorScript);
}

void WaveController::StartBehaviors() {
    for (BehaviorType type : wave.behaviorTypes) {
        // SetUpBehaviors starts free shooting itself, and only in free waves. Types that share a
        // component reach it several times here, but only the first call starts its loop.
        WaveBehavior* behavior = type == BehaviorType::FreeShooting ? nullptr : FindBehavior(type);
        if (behavior) behavior->StartWaveBehavior();
    }
}

// Difficulty

void WaveController::DifficultIncrease() {
    if (GameController::Instance()->gameOver()) return;
    ShowDifficultyWarning(true);
    // The handle is kept so that OnWaveEnd can stop the increase, even in the middle of a pause.
    difficultyCoroutines.push_back(StartCoroutine(IncreaseMobDiff()));
}

// Raises the difficulty at once and then after each pause, until it reaches the last row of the
// table. That row must exist and be the hardest.
Coroutine WaveController::IncreaseMobDiff() {
    difficultIncreasing = true;
    while (difficultIncreasing) {
        const DifficultScaling& scaling = GameData::Instance()->difficultScaling;
        float difficulty = wave.mobDifficult.difficulty * difficultyStep;
        // Decided before the step is applied, so the final step still counts: from 1.8 with a last
        // row of 2, the result is 2.07, which is applied and ends the loop.
        difficultIncreasing = difficulty < scaling.mobBehaviorDifficults.back().difficulty;
        wave.mobDifficult = scaling.MobBehaviorRow(difficulty);
        ReassignMobBevior();
        co_await Seconds{stepTime};
    }
}

// Passes the raised difficulty on to the wave's behaviours. WaveAttack also updates its live
// shooters and makes its next round due at once.
void WaveController::ReassignMobBevior() {
    for (BehaviorType type : wave.behaviorTypes) ApplySkillRate(type);
}

// Wave end

void WaveController::OnWaveEnd() {
    CancelSwap();
    CancelSwing();
    for (CoroutineHandle& increase : std::exchange(difficultyCoroutines, {})) increase.Stop();
    difficultIncreasing = false;
    // Covers components from earlier waves too. They are stopped but stay in the map, ready for
    // reuse.
    for (const auto& [_, behavior] : waveBehaviors) behavior->StopWaveBehavior();
    ShowDifficultyWarning(false);
    // Allows the next StartWave, so it comes after everything from the old wave has been stopped.
    waveStarted = false;
}
