// The attacks of Roach, Coleo, Gravox, MegaSaw and Golem. What all bosses share is in fight_test.cpp.

#include <gtest/gtest.h>

#include "game/battle/projectiles/heat_seeking_missile.h"
#include "game/battle/projectiles/laser_beam.h"
#include "game/battle/projectiles/toxic_zone.h"
#include "game/bosses/framework/boss_bullet.h"
#include "game/bosses/framework/gun.h"
#include "game/bosses/framework/hit_box.h"
#include "game/bosses/scaled/golem_bullets.h"
#include "game/bosses/scaled/toxic_box_bullet.h"
#include "game/data/static.h"
#include "harness/boss_arena.h"
#include "platform/animation/animator.h"
#include "platform/collision/contacts.h"

namespace {

// The arena supplies the world, the battle, the ship and the current boss. Reach brings the named
// boss to a phase, counted from 0, and EndPhase finishes the phase it is in.
struct BossAttackTest : testing::Test, BossArena {
    // Runs the world for up to 30 seconds until an object of the type exists and returns the first
    // one found. If none appears, the test is marked as failed but goes on with null, so callers
    // check the result before they use what it points to.
    template <class Type>
    Ref<Type> WaitFor() {
        EXPECT_TRUE(world.RunUntil([] { return !Scene::FindAll<Type>().empty(); }, 30));
        return Scene::FindAll<Type>().empty() ? nullptr : Scene::FindAll<Type>().front();
    }
    // From the line along the node's up vector.
    static float DistanceFromAxis(const Node& node, Vec2 point) {
        // The up vector turned by 90 degrees is the normal of the axis, and the dot product with
        // it leaves only the sideways part. For a node at the origin pointing straight up, the
        // point (3, 7) gives 3. Points behind the node are measured in the same way.
        return std::abs(Dot(point - node.WorldPosition(), node.Up().Rotated(90)));
    }
};

}   // namespace

TEST_F(BossAttackTest, EntryAnimationLoopsUntilTheFightBegins) {
    for (const char* name : {"Roach", "Coleo", "Gravox", "MegaSaw", "Golem"}) {
        boss = Spawn(name);
        world.Run(1.5f);
        // The boss is only spawned, not brought to a phase, so time runs through its entry here.
        // The loop must still play after 1.5 s and have given way to the closing clip by 2.2 s.
        EXPECT_TRUE(boss->GetCurrentAnimation().starts_with("Action1")) << name << " " << boss->GetCurrentAnimation();
        world.Run(0.7f);
        EXPECT_TRUE(boss->animator->State().starts_with("ActionEnd1")) << name << " " << boss->animator->State();
        battle->ClearAllEnemy();
    }
}

TEST_F(BossAttackTest, BrokenHullIsSolidAgainOnlyWhenTheNextPhaseStarts) {
    // Looks straight up from the ship for something solid on the enemy side, which is what a shot
    // would meet.
    auto isSolid = [&] { return bool(Contacts::Raycast(ship->WorldPosition(), {0, 1}, 10, "Enemy")); };
    for (const char* name : {"Roach", "MegaSaw"}) {
        Reach(name);
        EndPhase();
        EXPECT_TRUE(world.RunUntil(isSolid, 10)) << name;
        // If the hull became solid while the boss was still between phases, it couldn't be hurt
        // this soon afterwards.
        world.Run(0.3f);
        EXPECT_TRUE(CanBeHurt()) << name;
        battle->ClearAllEnemy();
    }
}

TEST_F(BossAttackTest, RoachLasersStayCrossedWhereTheShipWas) {
    const std::vector<LaserBeam*> lasers = Reach("Roach").GetAllInChildren<LaserBeam>();
    // Copied before the ship moves away, so the lasers are measured against the old place.
    const Vec2 target = ship->WorldPosition();
    ASSERT_TRUE(world.RunUntil([&] { return lasers[0]->shooting; }, 5));
    ship->SetWorldPosition({-2, -4});
    world.Run(0.9f);
    for (const LaserBeam* laser : lasers) {
        EXPECT_TRUE(laser->shooting);
        EXPECT_LT(DistanceFromAxis(*laser->GetNode(), target), 0.05f);
    }
}

TEST_F(BossAttackTest, RoachEggLeavesTheScreenAndFallsBackThroughIt) {
    const Ref<Bullet> egg = SpawnBossBullet<Bullet>("RoachEgg", {-2, 3.4f});
    egg->Setup({0, 1}, 8.9f, 10);
    float top = 0, bottom = 0;
    EXPECT_TRUE(world.RunUntil(
        [&] {
            // The reference turns null when the egg is gone, so bottom keeps the last height seen
            // and top the greatest.
            if (!egg) return true;
            bottom = egg->GetNode()->WorldPosition().y;
            top = std::max(top, bottom);
            return false;
        },
        6));
    EXPECT_GT(top, Static::MaxY() + 2.5f);
    EXPECT_LT(bottom, Static::MinY());
}

TEST_F(BossAttackTest, ColeoHoldsItsOtherWeaponsForTheLaser) {
    Node& coleo = Reach("Coleo", 2);
    const auto* laser = coleo.GetInChildren<LaserBeam>();
    for (int attack = 0; attack < 4; ++attack) {
        ASSERT_TRUE(world.RunUntil([&] { return laser->shooting; }, 20));
        // Removes the shots fired before the laser, so that those found below were fired while it
        // was on.
        Clear();
        const Vec2 position = coleo.WorldPosition();
        ASSERT_TRUE(world.RunUntil(
            [&] {
                if (!laser->shooting) return true;
                EXPECT_EQ(coleo.WorldPosition(), position);
                for (const Bullet* shot : battle->EnemyBullets())
                    EXPECT_TRUE(shot->GetNode()->name.starts_with("BossBullet")) << "not from the middle gun";
                return false;
            },
            3));
    }
}

// In endless mode the Dark Valiant may follow Coleo, whose missiles are slower.
TEST_F(BossAttackTest, SharedMissileForgetsItsLastSpeed) {
    auto launch = [&](std::optional<float> speed) {
        auto* missile = SpawnBossBullet<DarkValiantMissile>("DarkValiantMissle", {0, 3});
        // Without a speed the missile is launched as the pool hands it out, which would reveal a
        // value left from the launch before.
        if (speed) missile->SetSpeed(*speed);
        missile->Shoot(nullptr, {0, -1}, 0, false);
        world.Run(1);
        const float y = missile->GetNode()->WorldPosition().y;
        Clear();
        return y;
    };
    const float usual = launch({});
    // The missile flies downwards, so a slower one is higher up after the same second.
    EXPECT_GT(launch(1), usual + 1);
    EXPECT_NEAR(launch({}), usual, 0.1f);
}

TEST_F(BossAttackTest, ColeoShellTakesDamageButNeverFights) {
    Prefab::Add("Prefabs/Enemies/ColeoShell", Json::Parse(R"({"from": "Prefabs/Enemies/Base/Boss", "BossBeetle": {},
        "BossColeoBehavior1": {"phases": [
            {"hitBoxNames": ["Hull"]}, {"hitBoxNames": ["Hull"]}, {"hitBoxNames": ["Hull"]}]}})"));
    boss = Spawn("ColeoShell");
    world.Run(5);
    EXPECT_FALSE(CanBeHurt());
    EndPhase();
    world.Run(5);
    // The damage counts, yet the phase doesn't advance and the boss isn't beaten, even with no
    // health left.
    EXPECT_LE(boss->health.health, 0);
    EXPECT_EQ(boss->PhaseIndex(), 0);
    EXPECT_FALSE(boss->IsBeaten());
}

// Its attacks start from clip events, and a clip may just have been triggered.
TEST_F(BossAttackTest, GolemThrowsNothingAfterItsDeath) {
    for (int frame = 0; frame < 80; ++frame) {
        Reach("Golem", 2);
        // Each round ends the fight one frame later than the last, so 80 rounds cover every frame
        // of a stretch that starts at 4.3 s.
        world.Run(4.3f + static_cast<float>(frame) * Time::frame);
        EndPhase();
        // Takes away what was thrown before the death; a bullet seen in the next two seconds must
        // be new.
        Clear();
        EXPECT_FALSE(world.RunUntil([&] { return !battle->EnemyBullets().empty(); }, 2)) << frame;
        battle->ClearAllEnemy();
        Clear();
    }
}

TEST_F(BossAttackTest, GravoxBoxLandsAfterItsPhaseHasEnded) {
    Reach("Gravox");
    const Ref<ToxicBoxBullet> box = WaitFor<ToxicBoxBullet>();
    // The zone already exists while the box is in flight, but its collider stays off until the box
    // has landed.
    const Ref<ToxicZone> zone = WaitFor<ToxicZone>();
    ASSERT_TRUE(box && zone);
    const Collider* poison = zone->GetNode()->Get<Collider>();
    EXPECT_FALSE(poison->IsEnabled());
    EXPECT_GT(zone->GetNode()->WorldPosition().y, ship->WorldPosition().y + 1.5f);
    EndPhase();
    // Ending the phase must not cancel the landing: the box goes and the poison turns on within a
    // second.
    EXPECT_TRUE(world.RunUntil([&] { return !box && poison->IsEnabled(); }, 1));
    world.Run(2.1f);
    EXPECT_FALSE(zone);
}

TEST_F(BossAttackTest, GravoxStraightBoxLeavesATrail) {
    SetHard();
    Reach("Gravox", 2);
    const Ref<ToxicBoxBullet> box = WaitFor<ToxicBoxBullet>();
    ASSERT_TRUE(world.RunUntil([&] { return !box; }, 1.5f));
    EXPECT_GE(Scene::FindAll<ToxicZone>().size(), 2u);
}

TEST_F(BossAttackTest, SawBurstsAtTheEdgeAfterItsLastBounce) {
    const Ref<Bullet> saw = SpawnBossBullet<Bullet>("BouncingSaw", {0, 3});
    saw->Setup({1, 0}, 5, 10);
    std::vector<float> headings;
    ASSERT_TRUE(world.RunUntil(
        [&] {
            // Notes a heading only when it changes. The saw starts to the right, bounces to the
            // left and then to the right again, and the next edge destroys it, which gives 1, -1,
            // 1.
            if (saw && (headings.empty() || headings.back() != saw->direction.x))
                headings.push_back(std::round(saw->direction.x));
            return !saw;
        },
        4));
    EXPECT_EQ(headings, (std::vector<float>{1, -1, 1}));
}

TEST_F(BossAttackTest, GolemThrowsAtMostTwiceWithOneHand) {
    Reach("Golem");
    std::string hands;
    world.Run(0.5f);
    // The last character of the clip's name tells which hand throws. Samples are two seconds
    // apart, and one that fell outside a throw would bring in a character other than 1 or 2.
    for (int attack = 0; attack < 40; ++attack, world.Run(2)) hands += boss->GetCurrentAnimation().back();
    EXPECT_EQ(hands.find_first_not_of("12"), std::string::npos) << hands;
    // Two in a row must occur for both hands, so strict alternation would fail as well as three in
    // a row.
    for (const char* twice : {"11", "22"}) EXPECT_NE(hands.find(twice), std::string::npos) << hands;
    for (const char* thrice : {"111", "222"}) EXPECT_EQ(hands.find(thrice), std::string::npos) << hands;
}

TEST_F(BossAttackTest, GolemGainsItsBulletsAnewInEachFight) {
    // The second round gets a boss that has already fought, so bullets added to a gun in the first
    // would show if they were kept.
    for (int fight = 0; fight < 2; ++fight) {
        const Node& golem = Reach("Golem", 1);
        EXPECT_EQ(golem.FindDescendant("Shooter11")->Get<Gun>()->bulletCount, 2);
        EXPECT_EQ(golem.FindDescendant("Shooter12")->Get<Gun>()->bulletCount, 0);   // not before the third phase
        battle->ClearAllEnemy();
    }
}

TEST_F(BossAttackTest, GolemAimsOneSpikeAndPullsBothBackWhenItDies) {
    SetHard();
    Reach("Golem", 2);
    ASSERT_TRUE(WaitFor<GolemRockSpike>());
    world.Run(GolemRockSpike::warningTime + 0.5f);
    const std::vector<GolemRockSpike*> spikes = Scene::FindAll<GolemRockSpike>();
    ASSERT_EQ(spikes.size(), 2u);
    auto isAimed = [&](const GolemRockSpike* spike) {
        return DistanceFromAxis(*spike->GetNode(), ship->WorldPosition()) < 0.01f;
    };
    EXPECT_EQ(std::ranges::count_if(spikes, isAimed), 1);
    // A negative product means that the spikes stand on opposite sides of the middle.
    EXPECT_LT(spikes[0]->GetNode()->WorldPosition().x * spikes[1]->GetNode()->WorldPosition().x, 0);
    EndPhase();
    world.Run(0.6f);
    EXPECT_TRUE(Scene::FindAll<GolemRockSpike>().empty());
}
