// Texture memory and overdraw of real screens and battles.

#include <gtest/gtest.h>

#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/ui/screen_preview.h"
#include "harness/bot.h"
#include "platform/graphics/batch.h"
#include "platform/graphics/page_cache.h"
#include "platform/scene/scene.h"

namespace {

constexpr size_t menuBudget = 100'000'000, battleBudget = 150'000'000;   // bytes

// Draws frames without rasterizing them, and keeps the peaks.
struct LongGraphicsBudget : testing::Test {
    LongGraphicsBudget() { Batch::SetMode(Batch::Mode::MeasureArea); }
    ~LongGraphicsBudget() override { Batch::SetMode(Batch::Mode::Draw); }

    void Draw() {
        World::OpenWindow();
        Scene::Draw();
        peakBytes = std::max(peakBytes, PageCache::LoadedBytes());
    }
    void Report(const std::string& name) const {
        std::printf("%s: %zu MB, %.1f screens drawn\n", name.c_str(), peakBytes / 1'000'000,
                    static_cast<double>(Batch::Overdraw()));
    }

    size_t peakBytes = 0;
};

}   // namespace

TEST_F(LongGraphicsBudget, Screens) {
    for (const ScreenPreview& preview : ScreenPreview::All()) {
        World world;
        preview.Prepare();
        world.LoadScene(preview.scene);
        world.Run(ScreenPreview::openDelay);
        preview.open();
        peakBytes = 0;
        for (float time = 0; time < preview.settleTime + 0.5f; time += 0.1f) {
            world.Run(0.1f);
            Draw();
        }
        Report(preview.name);
        const bool isBattle = GameController::Instance() != nullptr;
        EXPECT_LE(peakBytes, isBattle ? battleBudget : menuBudget) << preview.name;
        if (preview.name == "map" || preview.name == "level") EXPECT_LE(Batch::Overdraw(), 5) << preview.name;
    }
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
