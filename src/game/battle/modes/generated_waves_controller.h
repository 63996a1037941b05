#pragma once

#include "game/battle/modes/game_controller.h"
#include "game/battle/waves/wave_generator.h"

// Base of the modes without a level file or a last wave: endless mode and duels. Each chooses its kinds of waves.
class GeneratedWavesController : public GameController {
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
    void StartLevel() override;   // after LoadFirstWave

    void Start() override;

protected:
    virtual WaveGenerator::Choice ChooseWave(BehaviorScript lastScript, Random& generatorRandom) const = 0;
    virtual bool HasFights() const = 0;   // with bosses and minibosses
    void StartChosenLevel() override;
    void LoadFirstWave(int waveNumber);
    Coroutine GoToNextWave() override;
    int RealWave() const { return realWave; }

    std::vector<RandomBehavior> randomBehaviors;   // what ChooseWave chooses from

private:
    void ReportWaveEnd(WaveType type, float seconds) override;
    bool IsPraised(WaveType) const override { return true; }
    int MeteorSeed() const override { return currentWave; }

    void PrewarmEnemies();
    void LoadWave();
    void Validate(Reader& reader) const override;

    int currentWave = 1;   // as shown to the player; sets the difficulty
    int realWave = 1;      // counts from 1 in every run
    GameWave currentGameWave;
    std::optional<WaveGenerator> generator;
    PROPERTIES(GameController, randomBehaviors)
};
