/*
 * Measures how long boss fights last. Each row of the table runs as a test of its own and leaves
 * the fight to Encounter. The last test collects the boss waves of the normal and hard levels and
 * plays each with the ship held in one of four places, to see how long it lives.
 */
#include <gtest/gtest.h>

#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/data/game_data.h"
#include "harness/encounter.h"
#include "harness/playthrough.h"

namespace {

const Encounter bosses[] = {
    {"Diptera", 1, 4, true},  {"Roach", 16},    {"Coleo", 24},    {"Coleo", 5, 4, true}, {"Gravox", 32},
    {"Gravox", 7, 3, true},   {"MegaSaw", 40},  {"Golem", 48},    {"Golem", 9, 4, true}, {"Cyclops", 56},
    {"Cyclops", 11, 4, true}, {"Fulguros", 64}, {"Overlord", 72}, {"Olipedra", 80},      {"Vision", 88},
};

struct LongBossTest : testing::TestWithParam<Encounter> {};

}   // namespace

TEST_P(LongBossTest, BotWinsAndIdlePlayerLoses) {
    // The first boss gets a lower limit of 30 instead of 40.
    const bool isFirstBoss = GetParam().name == std::string("Diptera");
    GetParam().ExpectFairFight(isFirstBoss ? 30 : 40, 90);
}

INSTANTIATE_TEST_SUITE_P(, LongBossTest, testing::ValuesIn(bosses), [](const auto& row) {
    // Coleo, Gravox, Golem and Cyclops appear twice, and test names must differ.
    return std::string(row.param.name) + (row.param.isHard ? "Hard" : "");
});

// A volley that comes out from under the boss warning must not hit before the player has seen it.
TEST(LongBossWarning, LeavesTimeToSeeTheFirstShots) {
    constexpr float warningTime = 3, timeToSee = 0.6f;   // s
    std::vector<Attempt> fights;
    auto addFights = [&](const auto& levels, bool isHard) {
        for (const auto& [number, level] : levels) {
            for (int wave = 0; wave < std::ssize(level.levelWaves); ++wave) {
                if (level.levelWaves[static_cast<size_t>(wave)].waveType != WaveType::Boss) continue;
                fights.push_back({.level = number, .isHard = isHard, .skill = {}, .firstWave = wave, .revives = false});
            }
        }
    };
    {
        World world;
        addFights(GameData::Instance()->levels, false);
        addFights(GameData::Instance()->hardLevels, true);
    }
    // Without this, an empty list would let the loop below pass unnoticed.
    EXPECT_GT(fights.size(), 20u);
    for (Attempt& fight : fights) {
        for (Vec2 place : {Vec2{-2, -3}, {0, -3}, {2, -3}, {0, -1.5f}}) {   // the last one is right under the boss
            fight.watch = [place](World&) {
                GameController::Instance()->playerShip->GetNode()->SetWorldPosition(place);
            };
            // Taking off one scan interval gives a lower bound, which must exceed 3 + 0.6 = 3.6 s.
            const float lived = PlayLevel(fight).seconds - Bot::scanInterval;   // it was rounded up
            EXPECT_GT(lived, warningTime + timeToSee)
                << (fight.isHard ? "hard level " : "level ") << fight.level << " at " << place.x << ", " << place.y;
            ++fight.seed;
        }
    }
}
