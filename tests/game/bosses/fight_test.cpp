#include <gtest/gtest.h>

#include "game/bosses/framework/hit_box.h"
#include "game/bosses/scaled/diptera.h"
#include "game/data/levels/difficulty.h"
#include "harness/arena.h"
#include "platform/collision/collider.h"
#include "platform/graphics/sprite.h"

namespace {

struct FightTest : testing::TestWithParam<const char*>, Arena {
    // Counts active visuals and colliders.
    static size_t CountActive() { return Scene::FindAll<Visual>().size() + Scene::FindAll<Collider>().size(); }
};

}   // namespace

// Runs twice, so that the second boss is reused from the pool.
TEST_P(FightTest, EndsAndCleansUp) {
    const size_t before = CountActive();
    for (uint64_t round = 1; round <= 2; ++round) {
        Ref<BaseEnemy> boss = Spawn(GetParam());
        world.Run(3);
        float seconds = Fight(*boss, 30, 120);
        EXPECT_TRUE(boss->IsBeaten());
        EXPECT_GT(seconds, 10);
        world.Run(20);
        EXPECT_FALSE(boss);
        EXPECT_TRUE(battle->Enemies().empty());
        Clear();
        EXPECT_EQ(CountActive(), before);
    }
}

// The battle may end during any attack.
TEST_P(FightTest, CanBeRemovedAtAnyTime) {
    const size_t before = CountActive();
    Random random(7);
    for (int round = 0; round < 12; ++round) {
        BaseEnemy* boss = Spawn(GetParam());
        Fight(*boss, 110, random.Float(1, 30));
        world.Run(random.Float(0, 1));
        battle->ClearAllEnemy();
        world.Run(12);
        Clear();
        ASSERT_EQ(CountActive(), before) << "round " << round;
    }
}

// In hard mode Diptera also spawns minions.
TEST_P(FightTest, EndsInHardMode) {
    const size_t before = CountActive();
    SetHard();
    for (float damage : {90.0f, 40.0f}) {
        Ref<BaseEnemy> boss = Spawn(GetParam());
        world.Run(5);
        Fight(*boss, damage, 200);
        EXPECT_TRUE(boss->IsBeaten());
        world.Run(25);
        EXPECT_FALSE(boss);
        Clear();
        EXPECT_EQ(CountActive(), before);
    }
}

INSTANTIATE_TEST_SUITE_P(, FightTest, testing::Values("SuperShooter", "Diptera"));

struct PhaseTest : testing::Test, Arena {
    static HitBox& HitBoxOf(const BaseEnemy& boss, const std::string& name) {
        return *boss.GetNode()->FindDescendant(name)->Get<HitBox>();
    }
    static std::string SpriteOf(const BaseEnemy& boss, const std::string& part) {
        return boss.GetNode()->FindDescendant(part)->Get<Sprite>()->PictureName();
    }
};

TEST_F(PhaseTest, BossHitBoxesSharePhaseHealth) {
    BaseEnemy* boss = Spawn("Diptera");
    const float health = boss->health.maxHealth;
    battle->bossDifficult = 1;
    world.Run(2);
    HitBoxOf(*boss, "Torso").TakeDamage(health);   // still flying in
    EXPECT_EQ(boss->health.health, health);
    ASSERT_TRUE(world.RunUntil([&] { return !HitBoxOf(*boss, "Torso").invulnerable; }, 5));
    EXPECT_EQ(battle->bossDifficult, GameData::Instance()->difficultScaling.minBossDifficult);

    HitBoxOf(*boss, "WingLeft").TakeDamage(health * 0.2f);
    EXPECT_EQ(boss->PhaseIndex(), 0);
    HitBoxOf(*boss, "Torso").TakeDamage(health * 0.5f);   // more than the phase has left
    EXPECT_EQ(boss->PhaseIndex(), 1);
    EXPECT_TRUE(HitBoxOf(*boss, "WingLeft").isBroken);
    EXPECT_TRUE(HitBoxOf(*boss, "Torso").invulnerable);   // not broken, only between phases
    EXPECT_EQ(SpriteOf(*boss, "wing-left"), "Bosses/Diptera-damaged/wing-left");
    ASSERT_TRUE(world.RunUntil([&] { return !HitBoxOf(*boss, "Torso").invulnerable; }, 5));
    EXPECT_TRUE(HitBoxOf(*boss, "WingLeft").isBroken);
    HitBoxOf(*boss, "Torso").TakeDamage(health * 0.3f);   // excess damage didn't carry over
    EXPECT_EQ(boss->PhaseIndex(), 1);

    // A respawned boss is fully reset.
    battle->ClearAllEnemy();
    EXPECT_EQ(Spawn("Diptera"), boss);
    EXPECT_EQ(boss->PhaseIndex(), 0);
    EXPECT_EQ(SpriteOf(*boss, "wing-left"), "Bosses/Diptera/wing-left");
}

TEST_F(PhaseTest, MinibossTakesOnlyBreakingHit) {
    BaseEnemy* boss = Spawn("SuperShooter");
    const float health = boss->health.maxHealth;
    HitBox& hull = HitBoxOf(*boss, "Hull");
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

// A claw travels towards its target and stops just short of the bottom or side edge.
TEST(DipteraHand, PathEndPoint) {
    World world;
    const float floor = -5 + 1.3f, side = 2.8125f - 0.4f;
    const struct {
        Vec2 from, target, end;
    } cases[] = {
        {{-1, 2}, {-1, -3}, {-1, floor}},     // straight down
        {{-1, 2}, {0, -0.85f}, {1, floor}},   // past the target to the bottom
        {{-1, 2}, {2, 2}, {side, 2}},         // horizontal
        {{1, 2}, {-2, 2}, {-side, 2}},
        {{-1, 2}, {2, 0.5f}, {side, 2 - (side + 1) / 2}},   // reaches the side first
    };
    for (const auto& [from, target, end] : cases) {
        Vec2 found = DipteraHand::ImpactPoint(from, target);
        EXPECT_LT(Distance(found, end), 0.01f) << found.x << ", " << found.y;
    }
}
