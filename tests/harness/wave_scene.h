#pragma once

#include <gtest/gtest.h>

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/waves/wave_controller.h"
#include "game/data/game_data.h"
#include "harness/world.h"

// Runs the waves a test gives it and counts how many have ended.
class WaveTestController : public GameController {
public:
    using GameController::currentPowerUpDropRate;
    using GameController::killedEnemyCount;
    using GameController::levelDropItems;
    using GameController::waveLists;

    void Start() override { RegisterEvent(); }
    Coroutine WaveEnd() override {
        ++wavesEnded;
        WaveController::Instance()->OnWaveEnd();
        StopWaveTiming();
        co_return;
    }
    int wavesEnded = 0;
    PROPERTIES(GameController)
};

// A battle without a level: a wave controller, an idle ship and enemies that only follow the wave's orders.
struct WaveScene {
    World world;
    WaveTestController* battle;
    WaveController* waves;

    explicit WaveScene(uint64_t seed = 1);

    // Fills every slot of a formation with `enemy`; `overrides` picks other enemies by placeholder.
    GameWave CreateWave(const std::string& formation, const std::string& enemy = "Recruit",
                        std::map<int, std::string> overrides = {}) const;
    void Start(GameWave wave);
    void Kill(BaseEnemy* enemy) { battle->RemoveEnemy(enemy, true, true); }
};
