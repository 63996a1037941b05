#include "game/battle/modes/endless_controller.h"

#include "game/battle/effects/bg_in_game.h"
#include "game/battle/hud/ui_navi_in_game.h"
#include "game/battle/player/ship_controller.h"
#include "game/core/in_game_sound.h"
#include "game/core/player_prefs_c.h"
#include "game/data/formula.h"
#include "game/data/game_data.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/session/quests/quest_data_collection.h"

COMPONENT(EndlessController)

namespace {

constexpr int miniBossInterval = 5, bossInterval = 10;     // waves
constexpr int elitePercent = 30;                           // of the standing formations
constexpr int pooledCreeps = 21, pooledOthers = 2;         // of each type
constexpr float mapCoverTime = 1, mapRevealTime = 1.16f;   // s, before and after the background changes
constexpr float reviveProgress = 0.5f;                     // a run has no end to measure progress against

}   // namespace

int EndlessController::StartWaveOf(const ShipInfo& ship) {
    const ShipData* data = GameData::Instance()->ships.Find(ShipData::KeyOf(ship.shipId));
    return Formula::GetEndlessStartWaveNumber(ship.level, ship.evolve, data ? data->rarityMod : 1);
}

void EndlessController::Validate(Reader& reader) const {
    bool hasChoice = std::ranges::any_of(randomBehaviors, [&](const RandomBehavior& row) {
        return row.behaviorScript != randomBehaviors.front().behaviorScript;
    });
    if (!hasChoice || std::ranges::min(randomBehaviors, {}, &RandomBehavior::percento).percento < 1) {
        reader.Error("randomBehaviors needs two different scripts, and positive weights");
    }
}

// Start

void EndlessController::Start() {
    ReportStart();
    GameData::Instance()->LoadData();
    generator.emplace(std::bind_front(&EndlessController::ChooseWave, this), random);
    PrewarmEnemies();
    InitBattle();
}

void EndlessController::ReportStart() {
    AnalyticDataCollector::PlayNewGame(PlayMode::endless);
    PlayerPrefsC::SetInt("playedendless", 1);
}

void EndlessController::PrewarmEnemies() {
    std::map<std::string, int> counts;
    for (const Enemy* enemy : WaveGenerator::AvailableEnemies()) {
        counts[enemy->enemyName] = enemy->enemyType == EnemyType::Creep ? pooledCreeps : pooledOthers;
    }
    LoadEnemyToPool(counts);
}

void EndlessController::StartChosenLevel() {
    currentLevelNumber = 0;
    levelDropItems.clear();
    for (const auto& [_, item] : GameData::Instance()->dropItems) {
        levelDropItems.push_back({.itemName = item.itemName, .dropRate = item.itemDropRate, .maxItemPerLevel = -1});
    }
    ShipInfo ship = ChosenShip();
    FlyShipIn(ship);
    PlayBattleSounds();
    currentWave = StartWaveOf(ship);
    realWave = 1;
    LoadWave();
    AnalyticDataCollector::EndlessPlay(currentWave);
    AnalyticsManager::EndlessPlay("", std::string(EnumName(ship.shipName)));
}

void EndlessController::StartLevel() {
    currentPowerUpDropRate = defaultPowerUpDropRate;
    BeginWave();
}

// Waves

void EndlessController::LoadWave() {
    currentGameWave = generator->LoadWave(currentWave);
    bossDifficult = WaveGenerator::DifficultyOf(currentWave);
}

// Between the bosses, a weighted choice that never repeats the previous script.
WaveGenerator::Choice EndlessController::ChooseWave(BehaviorScript lastScript, Random& generatorRandom) const {
    if (realWave % bossInterval == 0) return {lastScript, WaveType::Boss};
    if (realWave % miniBossInterval == 0) return {lastScript, WaveType::MiniBoss};

    auto weight = [&](const RandomBehavior& row) { return row.behaviorScript == lastScript ? 0 : row.percento; };
    int total = 0;
    for (const RandomBehavior& row : randomBehaviors) total += weight(row);
    int roll = generatorRandom.Int(0, total);
    auto chosen = std::ranges::find_if(randomBehaviors, [&](const auto& row) { return (roll -= weight(row)) < 0; });

    WaveType type = chosen->waveType;
    if (type != WaveType::Free && type != WaveType::Meteor && type != WaveType::Stalk) {
        type = generatorRandom.Int(0, 100) < elitePercent ? WaveType::Elite : WaveType::Formation;
    }
    return {chosen->behaviorScript, type};
}

WaveTiming EndlessController::TimingOf(const GameWave& wave) const {
    bool isFight = IsFight(wave.waveType);
    return {
        .showsSeconds = true, .isRated = !isFight && wave.waveType != WaveType::Meteor, .raisesDifficulty = !isFight};
}

void EndlessController::ReportWaveEnd(WaveType, float) { QuestDataCollection::Instance().PassWaveEndlessMode(); }

Coroutine EndlessController::GoToNextWave() {
    if (IsFight(currentGameWave.waveType)) {
        switchBG->SetActive(false);
        switchBG->SetActive(true);
        if (InGameSound* sound = InGameSound::Instance()) sound->ShipWarpFlight();
        co_await Seconds(mapCoverTime);
        BGInGame::Instance()->EndlessNextMap();
        co_await Seconds(mapRevealTime);
    }
    ++currentWave;
    ++realWave;
    LoadWave();
    AnalyticDataCollector::EndlessWavePass();
}

// End

void EndlessController::OnShipDown() { OfferRevive(reviveProgress); }

void EndlessController::ShowGameOver() {
    playerShip->moveAble = false;
    playerShip->ShipStopShooting();
    UINaviInGame::Instance()->ShowPopupLoseEndless(currentWave, {collectedGold});
}
