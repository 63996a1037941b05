#pragma once

#include "game/battle/modes/generated_waves_controller.h"
#include "game/services/analytics/analytic_data_collector.h"

// A duel's battle: generated waves without bosses, from a start wave that both players share, until the match ends it.
// Score, lives and clock belong to GameScene and OnlineGameDataView.
class PvPController : public GeneratedWavesController {
public:
    static PvPController* Instance() { return dynamic_cast<PvPController*>(GameController::Instance()); }

    int OwnStartWave() const;
    static int MaxStartWave();   // of the strongest possible ship

    bool HasMatchStarted() const override;
    void StartWaveLevel() override;
    void AddMatchScore(int points) override;
    bool LoseLife() override;

    void OnCreate() override;

private:
    void ReportStart() override { AnalyticDataCollector::PlayNewGame(PlayMode::endless); }
    WaveGenerator::Choice ChooseWave(BehaviorScript lastScript, Random& generatorRandom) const override;
    bool HasFights() const override { return false; }
    void OnShipDown() override;
    void OnBattleLeft() override;
    PROPERTIES(GeneratedWavesController)
};

class GameplayController {
public:
    // Stops the waves, the score and the ship's guns, and removes whatever could still hit the ship.
    static void Online_EndLevelAndWaitForOther() { GameController::Instance()->LeaveBattle(); }
};
