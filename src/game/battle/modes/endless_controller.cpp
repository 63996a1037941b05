/*
 * Supplies the endless mode's own steps to GeneratedWavesController: the first wave, the choice of
 * each later one, the change of background and the end of the run. A downed ship leads to the
 * offer of a revive, while a lost or abandoned battle ends in ShowGameOver, which stops the ship
 * before showing the results.
 */
#include "game/battle/modes/endless_controller.h"

#include "game/battle/effects/bg_in_game.h"
#include "game/battle/hud/ui_navi_in_game.h"
#include "game/battle/player/ship_controller.h"
#include "game/core/in_game_sound.h"
#include "game/core/player_prefs_c.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/services/analytics/analytics_manager.h"

COMPONENT(EndlessController)

namespace {

constexpr int miniBossInterval = 5, bossInterval = 10;     // waves
constexpr int elitePercent = 30;                           // of the standing formations
constexpr float mapCoverTime = 1, mapRevealTime = 1.16f;   // s, before and after the background changes
constexpr float reviveProgress = 0.5f;                     // a run has no end to measure progress against

}   // namespace

// Start

void EndlessController::ReportStart() {
    AnalyticDataCollector::PlayNewGame(PlayMode::endless);
    PlayerPrefsC::SetInt("playedendless", 1);
}

void EndlessController::StartChosenLevel() {
    GeneratedWavesController::StartChosenLevel();
    ShipInfo ship = ChosenShip();
    LoadFirstWave(StartWaveOf(ship));
    AnalyticsManager::EndlessPlay("", std::string(EnumName(ship.shipName)));
}

// Waves

// Between the bosses, a weighted choice that never repeats the previous script.
WaveGenerator::Choice EndlessController::ChooseWave(BehaviorScript lastScript, Random& generatorRandom) const {
    // The boss test must come first, since 10 is also a multiple of 5: waves 5 and 15 bring a
    // miniboss, 10 and 20 a boss.
    if (RealWave() % bossInterval == 0) return {lastScript, WaveType::Boss};
    if (RealWave() % miniBossInterval == 0) return {lastScript, WaveType::MiniBoss};

    auto weight = [&](const RandomBehavior& row) { return row.behaviorScript == lastScript ? 0 : row.percento; };
    int total = 0;
    for (const RandomBehavior& row : randomBehaviors) total += weight(row);
    int roll = generatorRandom.Int(0, total);
    // Each weight is taken off the roll until it falls below zero. With weights 20, 0 and 30 a
    // roll of 25 goes to 5, 5 and -25, choosing the third row; a row of weight 0 can't be chosen.
    // Some script other than the last needs a positive weight.
    auto chosen = std::ranges::find_if(randomBehaviors, [&](const auto& row) { return (roll -= weight(row)) < 0; });

    WaveType type = chosen->waveType;
    if (type != WaveType::Free && type != WaveType::Meteor && type != WaveType::Stalk) {
        type = generatorRandom.Int(0, 100) < elitePercent ? WaveType::Elite : WaveType::Formation;
    }
    return {chosen->behaviorScript, type};
}

Coroutine EndlessController::GoToNextWave() {
    // This is still the wave just finished, as the base class moves on only at the end. The
    // background is swapped after mapCoverTime, while the effect hides it.
    if (IsFight(CurrentGameWave().waveType)) {
        switchBG->SetActive(false);
        switchBG->SetActive(true);
        if (InGameSound* sound = InGameSound::Instance()) sound->ShipWarpFlight();
        co_await Seconds(mapCoverTime);
        BGInGame::Instance()->EndlessNextMap();
        co_await Seconds(mapRevealTime);
    }
    co_await GeneratedWavesController::GoToNextWave();
}

// End

void EndlessController::OnShipDown() { OfferRevive(reviveProgress); }

void EndlessController::OnBattleLeft() {
    AnalyticDataCollector::EndlessEnd(WaveNumber());
    AnalyticsManager::EndlessEnd();
    AnalyticDataCollector::mapDirectPoint = DirectPoint::endlevel;
    ShowGameOver();
}

void EndlessController::ShowGameOver() {
    playerShip->moveAble = false;
    playerShip->ShipStopShooting();
    UINaviInGame::Instance()->ShowPopupLoseEndless(WaveNumber(), {collectedGold});
}
