#pragma once

#include <gtest/gtest.h>

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/waves/wave_controller.h"
#include "game/data/game_data.h"
#include "harness/world.h"

// Runs the waves a test gives it and counts how many have ended.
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

// A battle without a level: a wave controller, an idle ship and enemies that only follow the wave's orders.
struct WaveScene {
    World world;
    WaveProver* battle;
    WaveController* waves;

    explicit WaveScene(uint64_t seed = 1);

    // Fills every slot of a formation with `enemy`; `overrides` picks other enemies by placeholder.
    GameWave Wave(const std::string& formation, const std::string& enemy = "Recruit",
                  std::map<int, std::string> overrides = {}) const;
    void Start(GameWave wave);
    void Kill(BaseEnemy* enemy) { battle->RemoveEnemy(enemy, true, true); }
};
