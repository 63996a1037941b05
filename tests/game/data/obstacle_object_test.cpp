/*
 * Reads an obstacle group from its short-key JSON, checks which values take effect, then writes it
 * out and reads it back.
 */
#include "game/data/levels/obstacle_object.h"

#include "game/data/levels/design_keys.h"

TEST(ObstacleObject, UsesDefaultsUnlessMovingOrRotating) {
    const char* text = R"({"lp": [1, 2], "on": [
        {"ni": 3, "on": "Barrier", "lp": [0, 1], "r": 0, "rs": -90, "ac": 4, "m": 0, "ms": 7, "ad": 2},
        {"ni": 5, "on": "Barrier", "lp": [0, 0], "r": 1, "ac": 2, "sa": 30, "al": 1.5, "rs": -90,
         "m": 1, "l": 0, "os": 3, "md": [0, 1], "ms": 2, "ad": 1}], "ot": 0, "pn": ["3.5"]})";
    ObstacleObject group;
    ReadDesign(Json::Parse(text), group);
    EXPECT_EQ(group.floatSpeed, 1);
    EXPECT_EQ(group.pairNodes, std::vector<std::string>{"3.5"});
    ASSERT_EQ(group.obstacleNodes.size(), 2u);

    const ObstacleNode &still = group.obstacleNodes[0], &moving = group.obstacleNodes[1];
    // With "r" at 0 the stored -90 and the four arms are ignored, so the product is the default
    // -40.
    EXPECT_EQ(still.rotateSpeed * still.rotateDirection, -40);
    EXPECT_EQ(still.armCount, 1);
    EXPECT_EQ(still.moveSpeed, 1);
    EXPECT_FALSE(still.autoDestroy);
    // A rotating node splits the signed -90 into direction -1 and speed 90.
    EXPECT_EQ(moving.rotateDirection, -1);
    EXPECT_EQ(moving.rotateSpeed, 90);
    EXPECT_FALSE(moving.looping);
    EXPECT_EQ(moving.moveDelay, 0);
    EXPECT_TRUE(moving.autoDestroy);

    ObstacleObject reloaded;
    ReadDesign(Json::Parse(WriteDesign(group).Write()), reloaded);
    // Whatever WriteDesign puts out must survive being read back in.
    EXPECT_EQ(WriteDesign(reloaded).Write(), WriteDesign(group).Write());
}
