#pragma once

#include <gtest/gtest.h>

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/waves/wave_controller.h"
#include "game/data/game_data.h"
#include "harness/world.h"

// Runs the waves that a test gives it, and counts how often one ends.
class WaveProver : public GameController {
public:
    void Started() override { RegisterEvent(); }
    Routine WaveEnd() override {
        ++ends;
        WaveController::Instance()->OnWaveEnd();
        StopWaveTiming();
        co_return;
    }
    int ends = 0;
    AUTHORED(GameController)
};

// A battle without a level: waves, a ship that does nothing, and enemies that do what waves tell them.
struct WaveScene {
    World world;
    WaveProver* battle;
    WaveController* waves;

    explicit WaveScene(uint64_t seed = 1);

    // All places of a formation filled with one enemy; `kinds` gives others to some placeholders.
    GameWave Wave(const std::string& formation, const std::string& enemy = "Recruit",
                  std::map<int, std::string> kinds = {}) const;
    void Start(GameWave wave);
    void Kill(BaseEnemy* enemy) { battle->RemoveEnemy(enemy, true, true); }
};
