/*
 * Fires laser beams at simple targets and checks the warning phase, the damage over time, the
 * visuals and the callbacks. MakeBeam and MakeTarget build their nodes from small JSON prefabs, so
 * most tests need no game assets. A target only adds up its damage, which lets a test compare the
 * sum with the seconds that the beam has burned.
 */
#include "game/battle/projectiles/laser_beam.h"

#include "game/battle/enemies/base_enemy.h"
#include "harness/world.h"

namespace {

// Accumulates the damage it takes.
class Target : public BaseEnemy {
public:
    // The damage is not passed on to the base class, so a target cannot die of it.
    void TakeDamage(float damage) override { damageTaken += damage; }
    float damageTaken = 0;
    PROPERTIES(BaseEnemy)
};

struct LaserBeamTest : testing::Test {
    // Creates a beam pointing up, with or without a warning line.
    Node* MakeBeam(bool warns) {
        // The Warning child is there in both cases; the beam only knows of it if
        // laserWarningRenderer names it.
        std::string text = R"({"Beam": {}, "LaserBeam": {"glowEffect": "Glow", "hitEffect": "Hit",
            "collideMask": ["Enemy"])" +
                           std::string(warns ? R"(, "laserWarningRenderer": "Warning")" : "") + R"(},
            "children": [{"name": "Glow"}, {"name": "Hit"}, {"name": "Warning", "Beam": {}}]})";
        return Prefab::Read(Json::Parse(text), "a beam")->Instantiate();
    }
    Target& MakeTarget(Vec2 position) {
        Node* node = Prefab::Read(Json::Parse(R"({"tag": "Enemy", "layer": "Enemy", "Box": {}})"), "target")
                         ->Instantiate(position);
        node->Add("Sprite");
        return *node->Add<Target>();
    }
    World world;
};

TEST_F(LaserBeamTest, DamagesFirstTargetOnly) {
    Target &first = MakeTarget({0, 2}), &second = MakeTarget({0, 4});
    Node* node = MakeBeam(true);
    LaserBeam& beam = *node->Get<LaserBeam>();
    std::string events;
    beam.ShootLaser(
        100, 2, true, 1, [&] { events += "on "; }, [&] { events += "off "; });
    world.Run(0.9f);
    EXPECT_EQ(first.damageTaken, 0);   // still in the warning phase
    EXPECT_TRUE(node->Child("Warning")->Get<Beam>()->IsEnabled());
    // Two seconds have passed, one of them the warning, so one second of burning at 100 a second
    // is due.
    world.Run(1.1f);
    EXPECT_NEAR(first.damageTaken, 100, 3);
    // The lower edge of the first target's box, whose centre is at 2.
    EXPECT_NEAR(node->Child("Hit")->WorldPosition().y, 1.5f, 0.01f);
    Time::SetScale(0);
    world.Run(1);
    EXPECT_NEAR(first.damageTaken, 100, 3);
    Time::SetScale(1);
    // More than the second that is left, so the sum stops at 2 x 100 and the beam turns off by
    // itself.
    world.Run(1.5f);
    EXPECT_NEAR(first.damageTaken, 200, 3);
    EXPECT_EQ(second.damageTaken, 0);
    EXPECT_FALSE(beam.shooting || node->Get<Beam>()->IsEnabled() || node->Child("Glow")->IsActive());
    EXPECT_EQ(events, "on off ");
}

// However the beam ends, its visuals turn off and its stop callback runs.
TEST_F(LaserBeamTest, EveryExitCleansUp) {
    void (*const ends[])(LaserBeam&) = {
        [](LaserBeam& beam) { beam.CancelLaser(); },
        [](LaserBeam& beam) { beam.CancelResizeLaser(); },
        [](LaserBeam& beam) { beam.GetNode()->SetActive(false); },
        [](LaserBeam& beam) { beam.GetNode()->Destroy(); },
    };
    for (bool warns : {true, false}) {
        for (auto end : ends) {
            // Goes up at the start and down at the stop, so 0 at the end means that the stop
            // callback ran once; a second call would give -1.
            int loops = 0;
            // A Ref, because one of the ways to end the beam destroys the node.
            Ref<Node> node = MakeBeam(warns);
            LaserBeam& beam = *node->Get<LaserBeam>();
            beam.ShootLaser(
                100, LaserBeam::untilCancelled, warns, 0.2f, [&] { ++loops; }, [&] { --loops; });
            world.Run(1);
            EXPECT_EQ(loops, 1);
            end(beam);
            world.Run(0.1f);
            EXPECT_EQ(loops, 0);
            if (node) EXPECT_FALSE(node->Get<Beam>()->IsActiveAndEnabled() || node->Child("Hit")->IsActive());
        }
    }
}

// The emitter stays charged after a timed beam, as long as the attack lasts.
TEST_F(LaserBeamTest, AngelChargesUntilItCancels) {
    Node* node = Instantiate("Prefabs/Enemies/Parts/AngelLaser");
    LaserBeam& beam = *node->Get<LaserBeam>();
    const Node& charge = *node->Child("Charge");
    EXPECT_FALSE(charge.IsActive());
    beam.ShootLaser(0.5f, true, 0.5f);
    // Half a second of warning and half a second of burning, looked at after 0.4, 0.8 and 1.2
    // seconds: not yet, burning, over.
    for (bool isBurning : {false, true, false}) {
        world.Run(0.4f);
        EXPECT_EQ(node->Get<Beam>()->IsEnabled(), isBurning);
        EXPECT_TRUE(charge.IsActive());
    }
    beam.CancelLaser();
    world.Run(Time::frame);
    EXPECT_FALSE(charge.IsActive());
}

TEST_F(LaserBeamTest, TracksTarget) {
    Target& target = MakeTarget({1, 2});
    Node* node = MakeBeam(false);
    node->Get<LaserBeam>()->ShootAtTarget(target.GetNode(), 30, 1, false, 0);
    // The target moves after the shot has started, so the beam has to follow it to hit.
    target.GetNode()->SetWorldPosition({-1, 3});
    world.Run(0.5f);
    EXPECT_EQ(target.damageTaken, 30);
    EXPECT_EQ(node->Child("Hit")->WorldPosition(), Vec2(-1, 3));
    // With its target gone the beam keeps pointing at the last place, until its one second is
    // over.
    target.GetNode()->SetActive(false);
    world.Run(0.2f);
    EXPECT_EQ(node->Child("Hit")->WorldPosition(), Vec2(-1, 3));
    world.Run(0.5f);
    EXPECT_FALSE(node->Get<Beam>()->IsEnabled());
}

}   // namespace
