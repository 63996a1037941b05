/*
 * Lets a bot play day after day and judges whether a player can progress without paying. Career
 * collects the battles and the gold by source as the days pass; the printing functions read these
 * and the current save. The short test checks the first two days and balances the gold. The long
 * one needs a seed in the environment, prints a row for each day and then the summary.
 */
#include "harness/career.h"

#include <gtest/gtest.h>

#include <span>

#include "game/data/game_data.h"
#include "game/screens/hangar/craft.h"

namespace {

using Battle = Career::Battle;

int TotalEarned(const Career& career) {
    int sum = 0;
    for (const auto& [source, gold] : career.goldEarned) sum += gold;
    return sum;
}

// One line: the state at the day's end, and its battles from `firstBattle` on.
void PrintDay(const Career& career, size_t firstBattle) {
    // The level and form in the row are those of ship 0. There must be at least one battle, as the
    // power ratio is that of the last one.
    const Craft ship = Craft::Ship(0);
    std::printf("%3d %5d %4d %4d %5.2f %5d %9d %7d %5d %5d ", career.day, Save().GetLevelMaxCurrent(false), ship.level,
                ship.form + 1, career.battles.back().powerRatio, Save().TotalStar(), TotalEarned(career), Save().Gold(),
                career.boxesOpened, Save().GetShipCount());
    for (const Battle& battle : std::span(career.battles).subspan(firstBattle)) {
        // A hard level 5 won with a revive is printed as "h5r", and a lost level 7 as "7-". A loss
        // hides its revives.
        std::printf(" %s%d%s", battle.isHard ? "h" : "", battle.level, !battle.isWon ? "-" : battle.revives ? "r" : "");
    }
    std::printf("\n");
    // Shows each day at once, even when the output goes to a file or a pipe during a long run.
    std::fflush(stdout);
}

// Prints the mean of `value` over the battles that `counts` selects.
void PrintMean(const Career& career, const std::string& title, auto counts, auto value) {
    float sum = 0;
    int count = 0;
    for (const Battle& battle : career.battles) {
        // std::invoke accepts both lambdas and pointers to members such as &Battle::isWon.
        if (!std::invoke(counts, battle)) continue;
        sum += static_cast<float>(std::invoke(value, battle));
        ++count;
    }
    // A flag counts as 0 or 1, so three wins in four battles print as 75 % of 4. An empty
    // selection prints nothing, which also avoids dividing by zero.
    if (count > 0) std::printf("%-36s %3.0f %% of %d\n", title.c_str(), 100 * sum / static_cast<float>(count), count);
}

void PrintSummary(const Career& career) {
    for (int tenths = 0; tenths < 30; ++tenths) {
        // Rounds to the nearest tenth: a ratio of 0.96 counts as 100 %. Ratios from about 2.95 up
        // are in no band.
        auto isInBand = [&](const Battle& one) { return !one.isHard && std::lround(one.powerRatio * 10) == tenths; };
        PrintMean(career, "won with " + std::to_string(tenths * 10) + " % of the power", isInBand, &Battle::isWon);
    }
    for (bool isBoss : {false, true}) {
        auto counts = [&](const Battle& one) {
            // Every eighth level counts as a boss level.
            return !one.isHard && one.isFirstTry && (one.level % 8 == 0) == isBoss;
        };
        PrintMean(career, isBoss ? "boss levels won at the first try" : "other levels won at the first try", counts,
                  &Battle::isWon);
    }
    PrintMean(career, "hard levels won", &Battle::isHard, &Battle::isWon);
    PrintMean(career, "wins with a free revive", &Battle::isWon, [](const Battle& one) { return one.revives > 0; });
    PrintMean(career, "wins with the time star", &Battle::isWon, &Battle::hasTimeStar);
    PrintMean(career, "wins with the Hoarder star", &Battle::isWon, &Battle::hasHoarderStar);
    PrintMean(career, "coin gold collected in wins", &Battle::isWon, &Battle::coinShare);
    for (const auto& [source, gold] : career.goldEarned) std::printf("gold from %-26s %d\n", source.c_str(), gold);
}

}   // namespace

TEST(LongCareer, FirstTwoDaysPayForUpgrades) {
    World world;
    const int startGold = Save().Gold();
    Career career(world, Bot::modest);
    career.PlayDay(3);
    career.PlayDay(3);

    EXPECT_GE(Save().GetLevelMaxCurrent(false), 4);
    EXPECT_GE(Save().GetShipLevel(0), 3);
    EXPECT_EQ(Save().GetCurDayDailyGift(), 2);
    for (const char* source : {"battles", "daily gift", "daily quests", "achievements"}) {
        // A source that is missing is inserted with 0 and fails here. The added zero doesn't
        // change the total below.
        EXPECT_GT(career.goldEarned[source], 0) << source;
    }
    EXPECT_GE(career.boxesOpened, 1);
    EXPECT_EQ(Save().Gold(), startGold + TotalEarned(career) - career.goldSpent) << "gold from an unknown source";
    for (const Battle& battle : career.battles) EXPECT_GE(battle.powerRatio, 0.85f) << "level " << battle.level;
}

// tools/economy/README.md explains the settings and the columns.
TEST(LongCareer, WinsEveryLevelWithoutPaying) {
    constexpr int battlesPerDay = 3, maxDays = 90;
    const char* seed = std::getenv("CAREER_SEED");
    if (!seed) GTEST_SKIP() << "set CAREER_SEED";
    World world({}, {.seed = std::stoull(seed)});
    Career career(world, Bot::slow);
    std::printf("day level ship form power stars    earned    held boxes ships  battles (- lost, r revived)\n");
    while (!Career::IsComplete() && career.day < maxDays) {
        // The number of battles so far marks where the new day's battles begin.
        const size_t firstBattle = career.battles.size();
        career.PlayDay(battlesPerDay);
        PrintDay(career, firstBattle);
    }
    PrintSummary(career);
    EXPECT_TRUE(Career::IsComplete());
}
