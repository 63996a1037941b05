#include "game/pvp/league.h"

#include <gtest/gtest.h>

#include "game/data/game_data.h"
#include "harness/world.h"
#include "platform/io/preferences.h"

namespace {

using enum GiftType;

PvPRankingDatabase Ladder() {
    auto step = [](int range, std::vector<GiftItemData> prizes) {
        return DataRewardPvPInfo{.icon = {}, .areaPointRange = range, .seasonPrizes = std::move(prizes)};
    };
    return {{step(100, {{COIN, 10}}), step(200, {{COIN, 20}, {Piece, 9}, {GEM, 1}}), step(300, {{COIN, 30}, {GEM, 2}})},
            {}};
}

int Gold() { return Save().Gold(); }

}   // namespace

TEST(League, TotalsFindTheirStep) {
    const PvPRankingDatabase ladder = Ladder();
    const std::tuple<int, size_t, float> cases[] = {{INT_MIN, 0, 0}, {0, 0, 0},     {100, 0, 100},    {101, 1, 0.5f},
                                                    {300, 1, 100},   {600, 2, 100}, {INT_MAX, 2, 100}};
    for (auto [points, index, percent] : cases) {
        EXPECT_EQ(ladder.Locate(points).index, index) << points;
        EXPECT_FLOAT_EQ(ladder.Locate(points).percent, percent) << points;
    }
    EXPECT_EQ(ladder.RangeText(0) + " " + ladder.RangeText(1) + " " + ladder.RangeText(2), "0~100 101~300 301+++");
}

TEST(League, EachStepPaysOncePerSeason) {
    World world;
    const PvPRankingDatabase ladder = Ladder();
    auto settle = [&](int season, int points) {
        const SeasonSettlement due = SeasonSettlement::For(season, points, ladder);
        PlumDataManager::SetPvPLeagueCacheValue(season, points);
        due.Claim();
        return due.prizes;
    };
    using Prizes = std::vector<GiftItemData>;
    const int goldBefore = Gold();

    EXPECT_EQ(settle(1, 0), Prizes{});
    EXPECT_EQ(settle(1, 150), (Prizes{{COIN, 20}, {GEM, 1}}));
    EXPECT_EQ(settle(1, 50), Prizes{});
    EXPECT_EQ(settle(1, 150), Prizes{}) << "climbing back to a step";

    PlumDataManager::SetPvPLeagueCacheValue(1, 400);   // the season's last duel
    EXPECT_EQ(settle(3, 0), (Prizes{{COIN, 30}, {GEM, 2}}));
    Preferences::Load();   // as after a kill, before any box was closed
    EXPECT_EQ(settle(3, 0), Prizes{});
    EXPECT_EQ(settle(3, 400), (Prizes{{COIN, 50}, {GEM, 3}})) << "the new season pays anew";
    EXPECT_EQ(Gold() - goldBefore, 100);
}

// A clock that is ahead leads into the next seasons and back.
TEST(League, AWrongClockPaysNothingTwiceAndLosesNothing) {
    struct Visit {
        int season, points, gold;   // the gold that is due
    };
    constexpr Visit visits[] = {{5, 0, 0},    {5, 150, 20}, {6, 0, 0},   {5, 150, 0}, {7, 150, 20}, {2, 0, 0},
                                {5, 350, 30}, {7, 150, 0},  {5, 350, 0}, {6, 0, 0},   {6, 350, 50}, {7, 350, 30}};
    World world;
    for (const Visit& visit : visits) {
        PlumDataManager::SetPvPLeagueCacheValue(visit.season, visit.points);
        EXPECT_EQ(PlumDataManager::CachedPoints(), visit.points);
        const int goldBefore = Gold();
        SeasonSettlement::For(visit.season, visit.points, Ladder()).Claim();
        EXPECT_EQ(Gold() - goldBefore, visit.gold) << "visit " << &visit - visits;
    }
}
