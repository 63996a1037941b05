/*
 * Tests the harness itself: that a World starts from the same state whatever ran before, and that
 * its destructor cleans up and reports errors. Several tests therefore end a World in an inner
 * scope and look at what remains.
 */
#include "harness/world.h"

#include <gtest/gtest-spi.h>
#include <gtest/gtest.h>

#include "game/core/ulvo.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "platform/base/random.h"
#include "platform/input/touch.h"

namespace {

TEST(World, IsDeterministicAndCleansUp) {
    std::vector<std::array<float, 3>> draws;
    for (int round = 0; round < 2; ++round) {
        World world;
        EXPECT_FALSE(GameData::Instance()->levels.empty());
        draws.push_back({Random::gameplay.Float(), Static::rng.Float(), Ulvo::rng.Float()});
        Node* node = Node::Create("Node");
        TweenWorldPosition(node, {1, 0}, 0.5f, {.loops = 0});
        // The finger is never released and the node never destroyed, so the destructor has to
        // clear both for the next round.
        world.Press({0, 0});
        world.DragTo({2, 1}, 0.5f);
        ASSERT_TRUE(Touch::SteeringFinger());
        EXPECT_EQ(Touch::SteeringFinger()->position, (Vec2{2, 1}));
        EXPECT_TRUE(world.RunUntil([&] { return node->WorldPosition().x > 0.9f; }, 1));
        EXPECT_FALSE(world.RunUntil([] { return false; }, 0.1f));
    }
    // Equal draws show that each of the three generators was seeded again.
    EXPECT_EQ(draws[0], draws[1]);
    EXPECT_FALSE(GameData::Instance());
}

TEST(World, AddedPrefabsEndWithIt) {
    const std::string path = "Prefabs/Items/Coin1";
    {
        World world;
        Prefab::Add(path, Json::Parse(R"({ "name": "Replacement" })"));
        EXPECT_EQ(Prefab::Load(path)->Name(), "Replacement");
    }
    // A replacement left in the prefab cache would show up here.
    EXPECT_EQ(Prefab::Load(path)->Name(), "Coin1");
}

TEST(World, FailsOnUnexpectedAndMissingErrors) {
    // The World ends with the lambda, so its failures are raised inside the statement that
    // EXPECT_NONFATAL_FAILURE watches. The error is logged before it is expected, which must work
    // too.
    auto run = [](const char* logged, const char* expected) {
        World world;
        if (logged) LogError(logged);
        if (expected) world.ExpectError(expected);
    };
    run("out of fuel", "fuel");
    EXPECT_NONFATAL_FAILURE(run("out of fuel", nullptr), "unexpected error: out of fuel");
    EXPECT_NONFATAL_FAILURE(run(nullptr, "fuel"), "not logged: fuel");
}

TEST(World, StartsWithTheSameStepPhase) {
    // The extra frames would shift the phase of the steps from round to round. If a World didn't
    // restart the clocks, its first frame would complete a step in some round.
    for (int earlierFrames = 0; earlierFrames < 6; ++earlierFrames) {
        for (int frame = 0; frame < earlierFrames; ++frame) Scene::AdvanceFrame();
        World world;
        uint32_t firstStep = Scene::StepNumber();
        world.Run(Time::frame);
        EXPECT_EQ(Scene::StepNumber(), firstStep) << "a frame is shorter than a step";
    }
}

TEST(World, GameTimeRestartsWithEachScene) {
    World world;
    world.Run(1);
    world.LoadScene("SceneInGame");
    world.Run(0.5f);
    EXPECT_FLOAT_EQ(Time::Now(), 0.5f);
    // Real time runs on through the load: 1 s, one frame in LoadScene and 0.5 s make about 1.517
    // s.
    EXPECT_GT(Time::RealNow(), 1.5f);
}

// The menus may stay open for months, and their effects follow these clocks.
TEST(World, ClocksStayExactForMonths) {
    World world;
    // 100 days are 8,640,000 s, where neighboring floats lie a whole second apart. A clock kept in
    // a float couldn't show a frame of 1/60 s.
    Time::Skip(100.0 * 86400);
    const double game = Time::Now(), real = Time::RealNow();
    Scene::AdvanceFrame();
    EXPECT_NEAR(Time::Now() - game, 1 / 60.0, 1e-6);
    EXPECT_NEAR(Time::RealNow() - real, 1 / 60.0, 1e-6);
}

}   // namespace
