/*
 * Fires guns built from short JSON descriptions at a ship and checks what comes out by how the
 * bullets move. CreateGun makes a gun and gives it the ship as its target, a test fires it and
 * runs the world, and Measure then turns each bullet's movement into an angle and a speed.
 * ExpectTrajectories compares these in firing order, so a timed volley has to finish before it is
 * measured. The last test drives three guns through a group instead.
 */
#include "game/bosses/framework/gun.h"

#include <gtest/gtest.h>

#include "game/battle/projectiles/bullet.h"
#include "game/bosses/framework/group_shooter.h"
#include "harness/arena.h"

namespace {

constexpr float speedTolerance = 0.02f;

// Angle (degrees from straight down) and speed (units/s) of each bullet, in firing order.
using Trajectories = std::vector<std::pair<int, float>>;

struct GunTest : testing::Test, Arena {
    // Seen from a gun at the default {0, 2}, the ship is 2 to the right and 4 below: atan(2 / 4)
    // is 26.6 degrees, which Measure rounds to the 27 in the tables.
    GunTest() { ship->SetWorldPosition({2, -2}); }

    Gun* CreateGun(const std::string& values, Vec2 position = {0, 2}) {
        Node* node = Prefab::Read(Json::Parse(R"({"Gun": )" + values + "}"), "Gun")->Instantiate(position);
        Gun* gun = node->Get<Gun>();
        gun->target = ship;
        return gun;
    }

    // Moves the world on by 0.1 s, so two calls in a row see different positions. Bullets are
    // matched by index: none may leave the battle's list during the run, and one fired during it
    // is not measured.
    Trajectories Measure() {
        std::vector<Vec2> before;
        for (Bullet* bullet : battle->EnemyBullets()) before.push_back(bullet->GetNode()->WorldPosition());
        world.Run(0.1f);
        Trajectories trajectories;
        for (size_t index = 0; index < before.size(); ++index) {
            Vec2 delta = battle->EnemyBullets()[index]->GetNode()->WorldPosition() - before[index];
            // Straight down is -90 degrees, so adding 90 makes it 0 and makes angles to the right
            // positive.
            trajectories.emplace_back(std::lround(WrapAngle(delta.Angle() + 90)), delta.Length() / 0.1f);
        }
        return trajectories;
    }
};

void ExpectTrajectories(const Trajectories& actual, const Trajectories& expected) {
    // Stops this helper before a shorter list is indexed past its end, but the calling test goes
    // on.
    ASSERT_EQ(actual.size(), expected.size());
    for (size_t index = 0; index < actual.size(); ++index) {
        EXPECT_EQ(actual[index].first, expected[index].first) << "bullet " << index;
        EXPECT_NEAR(actual[index].second, expected[index].second, speedTolerance) << "bullet " << index;
    }
}

}   // namespace

// The ship is 27 degrees to the right of straight down.
TEST_F(GunTest, PatternAnglesAndSpeeds) {
    const struct {
        const char* values;
        Trajectories trajectories;
    } cases[] = {
        {R"({"pattern": "AimedLine", "bulletCount": 3, "bulletDelay": 0.01, "bulletSpeed": 2})",
         {{27, 2}, {27, 2}, {27, 2}}},
        {R"({"pattern": "AimedFan", "bulletCount": 3, "angleBetween": 15, "bulletSpeed": 2})",
         {{12, 2}, {27, 2}, {42, 2}}},
        {R"({"pattern": "AimedFan", "bulletCount": 2, "angleBetween": 20, "lineCount": 2, "lineDelay": 0.01, "bulletSpeed": 1})",
         {{17, 1}, {37, 1}, {17, 1}, {37, 1}}},
        {R"({"pattern": "AimedSpreadFan", "bulletCount": 5, "angleBetween": 10, "bulletSpeed": 2, "outerSpeed": 0.5})",
         {{7, 1}, {17, 1.5f}, {27, 2}, {37, 1.5f}, {47, 1}}},
        {R"({"pattern": "Ring", "bulletCount": 4, "bulletSpeed": 1, "baseAngle": 10})",
         {{10, 1}, {100, 1}, {-170, 1}, {-80, 1}}},
        {R"({"pattern": "MultiSpiral", "arms": 2, "bulletCount": 2, "bulletDelay": 0.01, "shiftAngle": 5, "bulletSpeed": 1})",
         {{0, 1}, {180, 1}, {5, 1}, {-175, 1}}},
    };
    for (const auto& [values, expected] : cases) {
        SCOPED_TRACE(values);
        Gun* gun = CreateGun(values);
        gun->Fire();
        // Longer than any of the delays above add up to, so that the whole volley is in flight
        // before Measure lists the bullets.
        world.Run(0.05f);
        EXPECT_FALSE(gun->isShooting);
        ExpectTrajectories(Measure(), expected);
        Clear();
    }
}

TEST_F(GunTest, ScatterStaysInRange) {
    for (const auto& [pattern, center] : {std::pair{"AimedScatter", 27}, {"Scatter", 0}}) {
        Gun* gun =
            CreateGun(R"({"bulletCount": 60, "spread": 50, "randomSpeedMin": 1, "randomSpeedMax": 3, "pattern": ")" +
                      std::string(pattern) + "\"}");
        gun->Fire();
        // The reversed extremes let the first bullet replace both.
        int left = 180, right = -180;
        for (const auto& [angle, speed] : Measure()) {
            left = std::min(left, angle);
            right = std::max(right, angle);
            EXPECT_GE(speed, 1 - speedTolerance);
            EXPECT_LE(speed, 3 + speedTolerance);
        }
        // A spread of 50 reaches 25 to either side, so the aimed case should span about 2 to 52.
        // Checking both ends also catches a scatter that is too narrow; the 6 degrees allow for
        // random shots that miss the edges.
        EXPECT_NEAR(left, center - 25, 6) << pattern;
        EXPECT_NEAR(right, center + 25, 6) << pattern;
        Clear();
    }
}

TEST_F(GunTest, IsShootingUntilLastBullet) {
    Gun* gun = CreateGun(R"({"bulletCount": 4, "bulletDelay": 0.2, "bulletSpeed": 1})");
    gun->Fire();
    // Shots leave at 0, 0.2, 0.4 and 0.6 s, so two are out by now and the line ends during the
    // next run.
    world.Run(0.3f);
    gun->Fire();   // ignored
    EXPECT_TRUE(gun->isShooting);
    EXPECT_EQ(battle->EnemyBullets().size(), 2u);
    ship->SetWorldPosition({-4, -2});   // the line keeps its aim
    world.Run(0.4f);
    EXPECT_FALSE(gun->isShooting);
    ExpectTrajectories(Measure(), {{27, 1}, {27, 1}, {27, 1}, {27, 1}});

    gun->Fire();
    // The first bullet of a line leaves within Fire itself, so one joins the four from before and
    // the other three are cancelled.
    gun->Stop();
    EXPECT_FALSE(gun->isShooting);
    world.Run(1);
    EXPECT_EQ(battle->EnemyBullets().size(), 5u) << "bullets already fired remain";
    gun->Fire();
    gun->GetNode()->SetActive(false);
    EXPECT_FALSE(gun->isShooting);
    gun->Fire();
    EXPECT_FALSE(gun->isShooting) << "an inactive gun must not start firing";
}

TEST_F(GunTest, AccelerationIsClamped) {
    CreateGun(R"({"bulletSpeed": 2, "acceleration": -4, "minSpeed": 0.5})")->Fire();
    CreateGun(R"({"bulletSpeed": 1, "acceleration": 6, "maxSpeed": 3})")->Fire();
    // Unclamped, the speeds would be 2 - 4 * 0.8 = -1.2 and 1 + 6 * 0.8 = 5.8, so both bullets
    // have long reached their limits.
    world.Run(0.8f);
    ExpectTrajectories(Measure(), {{27, 0.5f}, {27, 3}});
}

TEST_F(GunTest, GroupCyclesIdleGuns) {
    Node* node = Prefab::Read(Json::Parse(R"({"GroupShooter": {"childsShooter": ["a", "b", "c"]}, "children": [
        {"name": "a", "Gun": {}}, {"name": "b", "Gun": {}}, {"name": "c", "Gun": {}}]})"),
                              "Group")
                     ->Instantiate(Vec2{0, 2});
    auto* group = node->Get<GroupShooter>();
    auto* second = node->Child("b")->Get<Gun>();
    group->Shoot(false);
    EXPECT_TRUE(group->isDoneShooting());
    group->Shoot(true);
    EXPECT_TRUE(second->isBusy);
    EXPECT_EQ(battle->EnemyBullets().size(), 1u) << "the warning comes before the shot";
    // Gun b is still busy with its warning and is passed over. The three runs last 0.06 s
    // together, too short for its shot to come out, so the count is 1 + 3.
    for (int shot = 0; shot < 3; ++shot) group->Shoot(false), world.Run(0.02f);   // c, a, c
    EXPECT_EQ(battle->EnemyBullets().size(), 4u);
    world.Run(1.5f);
    EXPECT_EQ(battle->EnemyBullets().size(), 5u);
    EXPECT_TRUE(group->isDoneShooting());
    group->Fire();
    EXPECT_EQ(battle->EnemyBullets().size(), 5u);
}
