#pragma once

#include "game/battle/modes/game_controller.h"
#include "game/battle/waves/wave_generator.h"

// Endless mode: generated waves of rising difficulty, until the ship is lost or the player leaves.
class EndlessController : public GameController {
public:
    // Stronger ships skip the first waves.
    static int StartWaveOf(const ShipInfo& ship);
    int WavesPassed() const { return realWave - 1; }   // in this run

    bool isEndless() const override { return true; }
    bool IsLastWave() const override { return false; }
    const GameWave& CurrentGameWave() const override { return currentGameWave; }
    int WaveCount() const override { return 0; }
    int WaveNumber() const override { return currentWave; }
    WaveTiming TimingOf(const GameWave& wave) const override;
    void StartLevel() override;

    void Start() override;

private:
    void ReportStart() override;
    void StartChosenLevel() override;
    void ReportWaveEnd(WaveType type, float seconds) override;
    Coroutine GoToNextWave() override;
    bool IsPraised(WaveType) const override { return true; }
    int MeteorSeed() const override { return currentWave; }
    void OnShipDown() override;
    void OnBattleLost(bool) override { ShowGameOver(); }
    void OnBattleLeft() override { ShowGameOver(); }

    void PrewarmEnemies();
    void LoadWave();
    WaveGenerator::Choice ChooseWave(BehaviorScript lastScript, Random& generatorRandom) const;
    void ShowGameOver();
    void Validate(Reader& reader) const override;

    int currentWave = 1;   // as shown to the player; sets the difficulty
    int realWave = 1;      // counts from 1 in every run; sets the rhythm of bosses
    GameWave currentGameWave;
    std::optional<WaveGenerator> generator;

    std::vector<RandomBehavior> randomBehaviors;   // the waves between the bosses
    Node* switchBG = nullptr;                      // the effect that covers a change of background
    PROPERTIES(GameController, randomBehaviors, switchBG)
};
