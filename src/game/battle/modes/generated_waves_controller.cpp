/*
 * Runs battles whose waves are generated one at a time instead of read from a level. Start creates
 * the generator, which calls back into the subclass's ChooseWave, and fills the enemy pool before
 * the battle is initialized. LoadFirstWave must run before StartLevel, which begins whatever wave
 * is loaded. After that, GoToNextWave advances the counters and replaces the current wave, which
 * the inherited wave flow reads through CurrentGameWave.
 */
#include "game/battle/modes/generated_waves_controller.h"

#include "game/data/formula.h"
#include "game/data/game_data.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/session/quests/quest_data_collection.h"

namespace {
constexpr int pooledCreeps = 21, pooledOthers = 2;   // of each type
}

int GeneratedWavesController::StartWaveOf(const ShipInfo& ship) {
    return Formula::GetEndlessStartWaveNumber(ship.level, ship.evolve, Formula::GetShipRarityMod(ship.shipId));
}

void GeneratedWavesController::Validate(Reader& reader) const {
    // One row that differs from the first proves that there are two scripts. An empty list gives
    // false without calling the lambda, and the check below then stops before taking the minimum,
    // which needs at least one row.
    bool hasChoice = std::ranges::any_of(randomBehaviors, [&](const RandomBehavior& row) {
        return row.behaviorScript != randomBehaviors.front().behaviorScript;
    });
    if (!hasChoice || std::ranges::min(randomBehaviors, {}, &RandomBehavior::percento).percento < 1) {
        reader.Error("randomBehaviors needs two different scripts, and positive weights");
    }
}

// Start

void GeneratedWavesController::Start() {
    ReportStart();
    GameData::Instance()->LoadData();
    // Must precede LoadWave, which dereferences the optional.
    generator.emplace(std::bind_front(&GeneratedWavesController::ChooseWave, this), random);
    PrewarmEnemies();
    InitBattle();
}

void GeneratedWavesController::PrewarmEnemies() {
    std::map<std::string, int> counts;
    for (const Enemy* enemy : WaveGenerator::AvailableEnemies()) {
        if (!HasFights() && (enemy->enemyType == EnemyType::Boss || enemy->enemyType == EnemyType::MiniBoss)) continue;
        counts[enemy->enemyName] = enemy->enemyType == EnemyType::Creep ? pooledCreeps : pooledOthers;
    }
    LoadEnemyToPool(counts);
}

void GeneratedWavesController::StartChosenLevel() {
    currentLevelNumber = 0;
    // Cleared first so that a repeated start doesn't list the items twice.
    levelDropItems.clear();
    for (const auto& [_, item] : GameData::Instance()->dropItems) {
        levelDropItems.push_back({.itemName = item.itemName, .dropRate = item.itemDropRate, .maxItemPerLevel = -1});
    }
    FlyShipIn(ChosenShip());
    PlayBattleSounds();
}

// The number may be above 1. Starting at 12 gives currentWave 12 and realWave 1; one wave later
// they are 13 and 2, and WavesPassed returns 1.
void GeneratedWavesController::LoadFirstWave(int waveNumber) {
    currentWave = waveNumber;
    realWave = 1;
    LoadWave();
    AnalyticDataCollector::EndlessPlay(currentWave);
}

void GeneratedWavesController::StartLevel() {
    currentPowerUpDropRate = defaultPowerUpDropRate;
    BeginWave();
}

// Waves

void GeneratedWavesController::LoadWave() {
    // Overwrites the object that CurrentGameWave refers to, so a reference kept from the previous
    // wave now shows the new one.
    currentGameWave = generator->LoadWave(currentWave);
    bossDifficult = WaveGenerator::DifficultyOf(currentWave);
}

// Meteor waves go unrated but still get harder when they take too long, unlike in the base class.
WaveTiming GeneratedWavesController::TimingOf(const GameWave& wave) const {
    bool isFight = IsFight(wave.waveType);
    return {
        .showsSeconds = true, .isRated = !isFight && wave.waveType != WaveType::Meteor, .raisesDifficulty = !isFight};
}

void GeneratedWavesController::ReportWaveEnd(WaveType, float) { QuestDataCollection::Instance().PassWaveEndlessMode(); }

Coroutine GeneratedWavesController::GoToNextWave() {
    ++currentWave;
    ++realWave;
    LoadWave();
    AnalyticDataCollector::EndlessWavePass();
    co_return;
}
