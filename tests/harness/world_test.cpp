#include "harness/world.h"

#include <gtest/gtest.h>

#include "game/data/game_data.h"
#include "platform/base/random.h"
#include "platform/input/touch.h"

namespace {

TEST(World, IsDeterministicAndCleansUp) {
    std::vector<float> draws;
    for (int round = 0; round < 2; ++round) {
        World world;
        EXPECT_FALSE(GameData::Instance()->levels.empty());
        draws.push_back(Random::gameplay.Float());
        Node* node = Node::Create("Node");
        TweenWorldPosition(node, {1, 0}, 0.5f, {.loops = 0});
        world.Press({0, 0});
        world.DragTo({2, 1}, 0.5f);
        ASSERT_TRUE(Touch::SteeringFinger());
        EXPECT_EQ(Touch::SteeringFinger()->position, (Vec2{2, 1}));
        EXPECT_TRUE(world.RunUntil([&] { return node->WorldPosition().x > 0.9f; }, 1));
        EXPECT_FALSE(world.RunUntil([] { return false; }, 0.1f));
    }
    EXPECT_EQ(draws[0], draws[1]);
    EXPECT_FALSE(GameData::Instance());
}

}   // namespace
