/*
 * Puts late bosses into a chosen phase and checks the moves that are theirs alone, above all what
 * becomes of a move when the phase ends in the middle of it. A typical test calls Reach, finds a
 * part of the boss by name, runs the world until the part is in the state of interest, and then
 * calls EndPhase or keeps watching frame by frame. Several parts leave the boss's hierarchy while
 * they attack, so tests hold on to them from before or find them through the scene.
 */
#include <gtest/gtest.h>

#include "game/battle/projectiles/aiming.h"
#include "game/battle/projectiles/laser_beam.h"
#include "game/battle/projectiles/toxic_zone.h"
#include "game/bosses/framework/gun.h"
#include "game/bosses/framework/hit_box.h"
#include "game/bosses/scaled/fulguros_shatter.h"
#include "game/bosses/scaled/light_beam.h"
#include "game/bosses/scaled/overlord_bullet.h"
#include "game/bosses/scaled/vision_blade.h"
#include "game/bosses/scaled/volley_missile.h"
#include "game/data/static.h"
#include "harness/boss_arena.h"

namespace {

// What is special to the Cyclops, Fulguros, the Overlord, the Olipedra and Vision.
struct LateBossTest : testing::Test, BossArena {
    LateBossTest() { home.y = 2.2f; }

    // Searches below the current boss and dereferences the result unchecked, so the part must be
    // attached to the boss at the time of the call. The reference stays usable after the part is
    // detached.
    template <class Type>
    Type& Part(const std::string& name) {
        return *boss->GetNode()->FindDescendant(name)->GetInChildren<Type>();
    }
    static Vec2 PositionOf(const Component& component) { return component.GetNode()->WorldPosition(); }
};

}   // namespace

TEST(VolleyMissile, CurlsInwardsUntilItPointsDown) {
    // Heading plus curl comes to -90, straight down, give or take whole turns. Missiles on the
    // left turn clockwise and those on the right counterclockwise, even when the other way is
    // shorter: at -91 on the left, one degree past down, the curl is -359 and not 1.
    const struct {
        float x, heading, curl;
    } cases[] = {{-1, 107, -197}, {-1, 73, -163}, {1, 73, 197}, {1, 107, 163}, {-1, -89, -1}, {-1, -91, -359}};
    for (const auto& [x, heading, curl] : cases)
        EXPECT_NEAR(VolleyMissile::CurlAngle({x, 0}, FromAngle(heading)), curl, 0.01f) << x << " " << heading;
}

TEST_F(LateBossTest, CyclopsPlatesShieldOnlyInLastHardPhase) {
    SetHard();
    for (int phase : {2, 0}) {   // the second life comes from the pool
        Reach("Cyclops", phase);
        const float health = boss->health.health;
        Part<HitBox>("plate-side-left").TakeDamage(1);
        // Compared exactly, as a shielded hit must take nothing at all. In phase 0 the same hit
        // must get through, and the plate must be back out of its shielding place.
        EXPECT_EQ(boss->health.health == health, phase == 2);
        EXPECT_EQ(Part<HitBox>("plate-side-left").GetNode()->LocalPosition().y < -1, phase == 2);
        battle->ClearAllEnemy();
    }
}

TEST_F(LateBossTest, CyclopsJetPacksTurnBackWhenPhaseEnds) {
    Reach("Cyclops", 1);
    const Node* jetPack = boss->GetNode()->FindDescendant("jetpack-left");
    ASSERT_TRUE(world.RunUntil([&] { return jetPack->LocalRotation() > 10; }, 10));   // still turning
    EndPhase();
    world.Run(1);
    EXPECT_NEAR(jetPack->LocalRotation(), 0, 0.01f);
}

TEST_F(LateBossTest, ShardAlternatesSidesAndNeverLandsOnBottomTwice) {
    boss = Spawn("Fulguros");
    auto& shard = Part<FulgurosShatter>("shard-left");
    shard.InitShard(true);
    int bottomLandings = 0;
    bool wasOnBottom = false;
    for (int index = 0; index < 30; ++index) {
        // The shard starts on the left, so moves with an even index end on the right.
        shard.ChangeShardPosition(30);
        ASSERT_TRUE(world.RunUntil([&] { return !shard.IsChangingPosition(); }, 2));
        const bool isOnBottom = PositionOf(shard).y < Static::MinY() + 0.01f;
        EXPECT_EQ(PositionOf(shard).x > 0, index % 2 == 0);
        EXPECT_FALSE(isOnBottom && wasOnBottom);
        // Stores this landing for the next round and counts it in the same step.
        bottomLandings += wasOnBottom = isOnBottom;
    }
    // Without a single landing on the bottom, the check for two in a row would prove nothing.
    EXPECT_GT(bottomLandings, 0);
}

TEST_F(LateBossTest, ShardFinishesItsThrowAfterPhaseEnd) {
    Reach("Fulguros", 1);
    // The shard has no parent in this phase, so Part could not find it below the boss.
    const FulgurosShatter& shard = *Scene::FindAll<FulgurosShatter>().back();
    ASSERT_FALSE(shard.GetNode()->Parent());
    ASSERT_TRUE(world.RunUntil([&] { return shard.IsChangingPosition(); }, 10));
    EndPhase();
    world.Run(2);
    EXPECT_FALSE(shard.IsChangingPosition());
    EXPECT_GT(PositionOf(shard).x, 0);
    EXPECT_TRUE(world.RunUntil([&] { return Part<LightBeam>("Strike3").IsRunning(); }, 15));   // attacks resume
}

TEST_F(LateBossTest, LightningHurtsOtherEnemiesButNotItsOwner) {
    Reach("Fulguros", 0);
    BaseEnemy* bystander = Pooling::Instance().SpawnEnemy("Worker1", true)->Get<BaseEnemy>();
    bystander->SetMiniProp(1000);
    // Placed 70% of the way from the boss to the ship, so that the strike passes through it.
    bystander->GetNode()->SetWorldPosition(Lerp(PositionOf(*boss), ship->WorldPosition(), 0.7f));
    world.Run(0.1f);
    Part<LightBeam>("Strike1").Strike(boss->GetNode(), ship, true);
    world.Run(1);
    EXPECT_EQ(bystander->health.health, 1000);   // only warned so far
    world.Run(1);
    EXPECT_LT(bystander->health.health, 1000);
    EXPECT_EQ(boss->health.health, boss->health.maxHealth);
    EXPECT_FALSE(Part<LightBeam>("Strike1").IsRunning());
}

TEST_F(LateBossTest, OverlordAimsAShotOfEachFanAtTheShip) {
    std::set<size_t> sizes;
    // Nine difficulties from 400 to 4400 give fans of different sizes. A fan with an even number
    // of shots has a gap in its middle, so centring it on the ship would make each shot miss.
    for (float difficulty = 400; difficulty < 4500; difficulty += 500) {
        // Set before the boss is spawned, so that it applies to the whole fight.
        battle->bossDifficult = difficulty;
        Reach("Overlord", 0);
        ASSERT_TRUE(world.RunUntil([&] { return CountShots("BossBullet") > 0; }, 5));
        float nearest = 180;   // degrees
        for (const Bullet* shot : battle->EnemyBullets()) {
            const Vec2 toShip = ship->WorldPosition() - PositionOf(*shot);
            nearest = std::min(nearest, std::abs(AngleToFace(*shot->GetNode(), toShip)));
        }
        EXPECT_LT(nearest, 3) << battle->EnemyBullets().size() << " shots";
        sizes.insert(battle->EnemyBullets().size() % 2);
        battle->ClearAllEnemy();
        // Shots left over from this fan would end the next wait at once and be measured in place
        // of the new ones.
        Clear();
    }
    EXPECT_EQ(sizes.size(), 2u);   // odd and even
}

TEST_F(LateBossTest, OverlordFiresOneRingInSecondPhase) {
    Reach("Overlord", 1);
    std::vector<size_t> volleys;
    for (size_t frame = 0, inFlight = 0; frame < 40 * 60; ++frame) {
        world.Run(Time::frame);
        // Keeps last frame's count in before while storing the new one. A rise from 3 to 8 is a
        // volley of 5; a fall means that bombs have gone off, and each time there must be a toxic
        // zone to show for it.
        const size_t before = std::exchange(inFlight, Scene::FindAll<OverlordBullet>().size());
        if (inFlight > before) volleys.push_back(inFlight - before);
        if (inFlight < before) EXPECT_FALSE(Scene::FindAll<ToxicZone>().empty());
    }
    // More than 10 bombs at once is the ring, which must come exactly once in these 40 seconds,
    // while smaller volleys go on.
    EXPECT_EQ(std::ranges::count_if(volleys, [](size_t bombs) { return bombs > 10; }), 1);
    EXPECT_GE(volleys.size(), 4u);
}

// Lasers, dives and phase ends interleave in many ways; none may leave two moves running, or none.
TEST_F(LateBossTest, OlipedraNeverJumpsOrShootsInDive) {
    Reach("Olipedra", 1);
    // Ends the phase in the middle of a dive, where a new move could most easily start on top of
    // the old one.
    ASSERT_TRUE(world.RunUntil([&] { return PositionOf(*boss).y < 0; }, 15));
    EndPhase();
    int dives = 0, laserFrames = 0;
    Vec2 last = PositionOf(*boss);
    for (int frame = 0; frame < 90 * 60; ++frame) {
        const size_t shots = battle->EnemyBullets().size();
        world.Run(Time::frame);
        const Vec2 step = PositionOf(*boss) - std::exchange(last, PositionOf(*boss));
        // At 60 frames a second this allows 1.8 units/s sideways and 9 units/s in a dive; a jump
        // to another place would exceed both.
        ASSERT_LT(step.Length(), step.y == 0 ? 0.03f : 0.15f) << "frame " << frame;
        if (step.y < 0) ASSERT_LE(battle->EnemyBullets().size(), shots) << "frame " << frame;
        // last already holds the new position, so last.y - step.y is the height one frame ago.
        // This counts downward crossings of y = 0, one for each dive.
        dives += last.y < 0 && last.y - step.y >= 0;
        laserFrames += Part<LaserBeam>("laser-left").shooting;
    }
    EXPECT_GE(dives, 3);
    // More than 10 seconds of laser in total, so the boss has not fallen silent.
    EXPECT_GT(laserFrames, 600);
}

// Shards and the blade are outside the boss's hierarchy then, so the scene destroys them separately.
TEST_F(LateBossTest, SceneMayChangeWhilePartsAreDetached) {
    Reach("Fulguros", 2);
    // Taken now because the next Reach replaces the boss that Part searches. A Ref turns false
    // once its object is destroyed, which the end of the test relies on.
    const Ref<LightBeam> strike = &Part<LightBeam>("Strike3");
    Reach("Olipedra", 2);
    Reach("Vision", 2);
    const Ref<Node> blade = Part<VisionBlade>("Blade").GetNode();
    ASSERT_TRUE(world.RunUntil([&] { return strike->IsRunning() && !blade->Parent(); }, 60));
    world.LoadScene("SceneInGame");
    world.Run(3);
    EXPECT_FALSE(strike || blade);
    EXPECT_TRUE(Scene::FindAll<FulgurosShatter>().empty());
}

TEST_F(LateBossTest, BladeFallsThreeTimesAndFollowsShip) {
    Reach("Vision", 0);
    const auto& blade = Part<VisionBlade>("Blade");
    ASSERT_TRUE(world.RunUntil([&] { return !blade.IsReady(); }, 10));
    for (float shipX : {-2.0f, 2.0f}) {
        ship->SetWorldPosition({shipX, -3});
        ASSERT_TRUE(world.RunUntil([&] { return PositionOf(blade).y < -5; }, 5));
        ASSERT_TRUE(world.RunUntil([&] { return PositionOf(blade).y > 5; }, 1));
        // Holds exactly in the first frame above the screen: the blade takes the ship's x as it is
        // put back up there.
        EXPECT_EQ(PositionOf(blade).x, shipX);
    }
    ASSERT_TRUE(world.RunUntil([&] { return PositionOf(blade).y < -5; }, 5));
    // After the third fall it goes home instead of rising for a fourth.
    EXPECT_TRUE(world.RunUntil([&] { return blade.IsReady(); }, 1.5f));
}

TEST_F(LateBossTest, BladeReturnsWheneverPhaseEnds) {
    for (float seconds : {0.5f, 1.2f, 2.5f, 5.5f}) {   // charged, first fall, second fall, on its way back
        Reach("Vision", 0);
        const auto& blade = Part<VisionBlade>("Blade");
        ASSERT_TRUE(world.RunUntil([&] { return !blade.IsReady(); }, 10));
        world.Run(seconds);
        // Makes sure that the blade is still out, or ending the phase would test nothing.
        ASSERT_FALSE(blade.IsReady()) << seconds;
        EndPhase();
        world.Run(1.5f);
        EXPECT_TRUE(blade.IsReady()) << seconds;
        EXPECT_EQ(blade.GetNode()->LocalPosition(), Vec2{}) << seconds;
        EXPECT_FALSE(blade.GetNode()->Get<Collider>()->IsEnabled()) << seconds;
        battle->ClearAllEnemy();
    }
}
