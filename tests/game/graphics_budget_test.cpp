// Texture memory and overdraw of real screens and battles.

#include <gtest/gtest.h>

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/services/monetization/ads_manager.h"
#include "game/ui/screen_preview.h"
#include "harness/bot.h"
#include "platform/graphics/batch.h"
#include "platform/graphics/page_cache.h"
#include "platform/io/resources.h"
#include "platform/scene/scene.h"

namespace {

constexpr size_t menuBudget = 100'000'000, battleBudget = 150'000'000;   // bytes
// In screens. Without a graphics card 50 pictures a second need these.
constexpr float areaBudget = 9, slowAreaBudget = 2;

// Draws frames without rasterizing them, and keeps the peaks.
struct LongGraphicsBudget : testing::Test {
    LongGraphicsBudget() { Batch::SetMode(Batch::Mode::Skip); }
    ~LongGraphicsBudget() override { Batch::SetMode(Batch::Mode::Draw); }

    void Draw() {
        World::OpenWindow();
        Scene::Draw();
        peakBytes = std::max(peakBytes, PageCache::LoadedBytes());
        peakArea = std::max(peakArea, Batch::Overdraw());
        peakSlowArea = std::max(peakSlowArea, Batch::SlowOverdraw());
    }
    void ResetPeaks() {
        peakBytes = 0;
        peakArea = peakSlowArea = 0;
    }
    void Report(const std::string& name) const {
        std::printf("%s: %zu MB, up to %.1f screens drawn, up to %.1f slowly\n", name.c_str(), peakBytes / 1'000'000,
                    static_cast<double>(peakArea), static_cast<double>(peakSlowArea));
    }

    // Draws each phase of the fight and the death, if the boss has a prefab. A page that was loaded again and again
    // would stay within the budget too, so the loads are counted as well.
    void MeasureLastWave(int level, bool isHard) {
        World world({}, {.level = level});
        const GameData& data = *GameData::Instance();
        const Level& record = *(isHard ? data.hardLevels : data.levels).Find(level);
        const std::string& boss = record.levelWaves.back().enemyBinds.begin()->second;
        if (FindResource("Prefabs/Enemies/" + boss + ".json").empty()) return;
        Static::flags.firstWave = static_cast<int>(record.levelWaves.size()) - 1;
        world.LoadScene(isHard ? "SceneHardMode" : "SceneInGame");
        GameController& battle = *GameController::Instance();
        const size_t loadsBefore = PageCache::LoadCount();
        ResetPeaks();
        for (int step = 1; step <= 160; ++step) {
            battle.playerShip->invulnerable = true;
            if (step >= 60 && step % 30 == 0 && !battle.Enemies().empty()) {
                BaseEnemy& enemy = *battle.Enemies().front();
                enemy.TakeDamage(enemy.health.maxHealth);   // ends a phase
            }
            world.Run(0.25f);
            Draw();
        }
        const size_t loads = PageCache::LoadCount() - loadsBefore;
        Report(boss + ", " + std::to_string(loads) + " pages loaded");
        EXPECT_LE(peakBytes, battleBudget) << boss;
        EXPECT_LE(peakArea, areaBudget) << boss;
        EXPECT_LE(peakSlowArea, slowAreaBudget) << boss;
        EXPECT_LT(loads, 60u) << boss;
    }

    size_t peakBytes = 0;
    float peakArea = 0, peakSlowArea = 0;   // screens
};

}   // namespace

TEST_F(LongGraphicsBudget, Screens) {
    for (const ScreenPreview& preview : ScreenPreview::All()) {
        World world;
        preview.Prepare();
        world.LoadScene(preview.scene);
        world.Run(ScreenPreview::openDelay);
        preview.open();
        ResetPeaks();
        for (float time = 0; time < preview.settleTime + 0.5f; time += 0.1f) {
            world.Run(0.1f);
            Draw();
        }
        Report(preview.name);
        const bool isBattle = GameController::Instance() != nullptr;
        EXPECT_LE(peakBytes, isBattle ? battleBudget : menuBudget) << preview.name;
        EXPECT_LE(peakArea, areaBudget) << preview.name;
        EXPECT_LE(peakSlowArea, slowAreaBudget) << preview.name;
    }
}

// It shows battle art within the menus' budget.
TEST_F(LongGraphicsBudget, Trailer) {
    World world("HomeScene");
    ASSERT_TRUE(AdsManager::ShowRewardVideoAds([](bool) {}));
    for (int step = 0; step < 60; ++step) {
        world.Run(0.5f);
        Draw();
    }
    Report("trailer");
    EXPECT_LE(peakBytes, menuBudget);
}

// One scene that goes through a dozen maps and fights.
TEST_F(LongGraphicsBudget, EndlessRun) {
    World world("SceneEndless");
    GameController& battle = *GameController::Instance();
    while (battle.WaveNumber() <= 60 && Time::Now() < 1200) {
        battle.playerShip->invulnerable = true;
        world.Run(0.5f);
        Draw();
        if (battle.waveTiming && battle.waveTimer > 4) battle.ClearAllEnemyCheckWaveEnd();
    }
    Report("endless");
    EXPECT_GT(battle.WaveNumber(), 60);
    EXPECT_LE(peakBytes, battleBudget);
}

TEST_F(LongGraphicsBudget, BossLevelAndReturnHome) {
    World world("SceneInGame", {.level = 8});
    GameController& battle = *GameController::Instance();
    Bot bot(world);
    for (float time = 0; time < 400 && !battle.isWinLevel(); time += Bot::scanInterval) {
        battle.playerShip->invulnerable = true;
        bot.Play();
        Draw();
    }
    ASSERT_TRUE(battle.isWinLevel());
    for (int step = 0; step < 100; ++step) {
        world.Run(0.1f);
        Draw();
    }
    Report("level 8");
    EXPECT_LE(peakBytes, battleBudget);

    world.LoadScene("HomeScene");
    for (int frame = 0; frame < 3; ++frame) Draw();
    EXPECT_LE(PageCache::LoadedBytes(), menuBudget * 4 / 5) << "the battle's pages were not released";
}

// Bosses and minibosses end every fourth level.
TEST_F(LongGraphicsBudget, EveryFight) {
    for (int level = 4; level <= 104; level += 4) MeasureLastWave(level, false);
}

TEST_F(LongGraphicsBudget, EveryHardFight) {
    for (int level = 1; level <= Static::maxHardModeLevel; ++level) MeasureLastWave(level, true);
}
