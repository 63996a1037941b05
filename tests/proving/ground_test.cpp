#include "harness/world.h"
#include "platform/graphics/text.h"

TEST(ProvingGround, PlaysAndPauses) {
    World world("ProvingGround");
    world.Run(2);
    Node* ship = Stage::Find("Ship");
    world.Press({0, -3.5f});
    world.MoveTo({-1.5f, -2.5f}, 0.5f);
    EXPECT_NEAR(ship->Position().x, -1.5f, 0.02f);   // the ship keeps its offset from the finger
    EXPECT_NEAR(ship->Position().y, -2, 0.02f);
    world.SavePicture("proving-ground");
    for (float side : {1.5f, -1.5f, 1.5f, -1.5f}) world.MoveTo({side, -2.5f}, 2);
    world.Lift();
    EXPECT_NE(Stage::Find("UICanvas/Purse/Text")->Get<Text>()->text, "0");

    world.Tap("UICanvas/Pause");
    world.Run(0.5f);
    float now = Time::Now();
    world.SavePicture("proving-ground-pause");
    world.Run(0.5f);
    EXPECT_EQ(Time::Now(), now);
    world.Tap("UICanvas/Popup/Frame/Resume");
    world.Run(0.5f);
    EXPECT_GT(Time::Now(), now);
}
