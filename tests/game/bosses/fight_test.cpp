#include <gtest/gtest.h>

#include "game/bosses/framework/hit_box.h"
#include "game/bosses/scaled/diptera.h"
#include "game/data/levels/difficulty.h"
#include "harness/arena.h"
#include "platform/collision/collider.h"
#include "platform/graphics/sprite.h"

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
        float seconds = Fight(*boss, 30, 120);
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

// In hard mode the fly sends minions too.
TEST_P(FightTest, EndsInHardModeToo) {
    const size_t before = CountLive();
    SetHard();
    for (float damage : {90.0f, 40.0f}) {
        Ref<BaseEnemy> boss = Bring(GetParam());
        world.Run(5);
        Fight(*boss, damage, 200);
        EXPECT_TRUE(boss->IsBeaten());
        world.Run(25);
        EXPECT_FALSE(boss);
        Clear();
        EXPECT_EQ(CountLive(), before);
    }
}

INSTANTIATE_TEST_SUITE_P(, FightTest, testing::Values("SuperShooter", "Diptera"));

struct PhaseTest : testing::Test, Arena {
    static HitBox& Box(const BaseEnemy& boss, const std::string& name) {
        return *boss.GetNode()->FindBelow(name)->Get<HitBox>();
    }
    static std::string Look(const BaseEnemy& boss, const std::string& part) {
        return boss.GetNode()->FindBelow(part)->Get<Sprite>()->PictureName();
    }
};

TEST_F(PhaseTest, AllBoxesOfABossDrainItsPhase) {
    BaseEnemy* boss = Bring("Diptera");
    const float health = boss->health.maxHealth;
    battle->bossDifficult = 1;
    world.Run(2);
    Box(*boss, "Torso").TakeDamage(health);   // it still flies in
    EXPECT_EQ(boss->health.health, health);
    ASSERT_TRUE(world.RunUntil([&] { return !Box(*boss, "Torso").invulnerable; }, 5));
    EXPECT_EQ(battle->bossDifficult, GameData::Instance()->difficultScaling.minBossDifficult);

    Box(*boss, "WingLeft").TakeDamage(health * 0.2f);
    EXPECT_EQ(boss->PhaseIndex(), 0);
    Box(*boss, "Torso").TakeDamage(health * 0.5f);   // more than the phase has left
    EXPECT_EQ(boss->PhaseIndex(), 1);
    EXPECT_TRUE(Box(*boss, "WingLeft").isBroken);
    EXPECT_TRUE(Box(*boss, "Torso").invulnerable);   // it fights on
    EXPECT_EQ(Look(*boss, "wing-left"), "Bosses/Diptera-damaged/wing-left");
    ASSERT_TRUE(world.RunUntil([&] { return !Box(*boss, "Torso").invulnerable; }, 5));
    EXPECT_TRUE(Box(*boss, "WingLeft").isBroken);
    Box(*boss, "Torso").TakeDamage(health * 0.3f);   // nothing was carried over
    EXPECT_EQ(boss->PhaseIndex(), 1);

    // The next one is whole again.
    battle->ClearAllEnemy();
    EXPECT_EQ(Bring("Diptera"), boss);
    EXPECT_EQ(boss->PhaseIndex(), 0);
    EXPECT_EQ(Look(*boss, "wing-left"), "Bosses/Diptera/wing-left");
}

TEST_F(PhaseTest, AMinibossLosesOnlyTheHitThatBreaksABox) {
    BaseEnemy* boss = Bring("SuperShooter");
    const float health = boss->health.maxHealth;
    HitBox& hull = Box(*boss, "Hull");
    ASSERT_TRUE(world.RunUntil([&] { return !hull.invulnerable; }, 5));
    EXPECT_EQ(hull.health.maxHealth, health);
    hull.TakeDamage(health - 1);
    EXPECT_EQ(boss->health.health, health);
    EXPECT_FALSE(boss->IsBeaten());
    hull.TakeDamage(50);
    EXPECT_EQ(boss->health.health, health - 50);
    EXPECT_TRUE(boss->IsBeaten());
    EXPECT_FALSE(battle->waveTiming);
}

// A claw stops above the lower edge or beside a side one, on the line towards its target.
TEST(DipteraHand, KnowsWhereItsWayEnds) {
    World world;
    const float floor = -5 + 1.3f, side = 2.8125f - 0.4f;
    const struct {
        Vec2 from, target, end;
    } cases[] = {
        {{-1, 2}, {-1, -3}, {-1, floor}},     // straight down
        {{-1, 2}, {0, -0.85f}, {1, floor}},   // on to the floor
        {{-1, 2}, {2, 2}, {side, 2}},         // level
        {{1, 2}, {-2, 2}, {-side, 2}},
        {{-1, 2}, {2, 0.5f}, {side, 2 - (side + 1) / 2}},   // to a side before it comes down
    };
    for (const auto& [from, target, end] : cases) {
        Vec2 found = DipteraHand::EndOfWay(from, target);
        EXPECT_LT(Distance(found, end), 0.01f) << found.x << ", " << found.y;
    }
}
