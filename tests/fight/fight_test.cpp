#include <gtest/gtest.h>

#include "bosses/diptera.h"
#include "fight/arena.h"
#include "fight/hit_box.h"
#include "platform/contact/collider.h"

namespace {

struct FightTest : testing::TestWithParam<const char*>, Arena {
    // Of all that shows or can be touched.
    static size_t CountLive() { return Stage::FindAll<Visual>().size() + Stage::FindAll<Collider>().size(); }
};

}   // namespace

// Twice in a row, since the second one comes from the pool.
TEST_P(FightTest, EndsAndLeavesNothingBehind) {
    const size_t before = CountLive();
    for (uint64_t time = 1; time <= 2; ++time) {
        Ref<BaseEnemy> boss = Bring(GetParam());
        world.Run(3);
        float seconds = Fight(*boss, 60, 120);
        EXPECT_TRUE(boss->IsBeaten());
        EXPECT_GT(seconds, 10);
        world.Run(20);
        EXPECT_FALSE(boss);
        EXPECT_TRUE(battle->enemies.empty());
        Clear();
        EXPECT_EQ(CountLive(), before);
    }
}

// Whatever it is doing when the battle ends.
TEST_P(FightTest, CanBeTakenAwayAtAnyMoment) {
    const size_t before = CountLive();
    Random chance(7);
    for (int time = 0; time < 12; ++time) {
        BaseEnemy* boss = Bring(GetParam());
        Fight(*boss, 110, chance.Fraction(1, 30));
        world.Run(chance.Fraction(0, 1));
        battle->ClearAllEnemy();
        world.Run(12);
        Clear();
        ASSERT_EQ(CountLive(), before) << "round " << time;
    }
}

INSTANTIATE_TEST_SUITE_P(, FightTest, testing::Values("SuperShooter", "Diptera"));
