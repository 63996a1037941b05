/*
 * Plays the sample battle by touch: steers the ship, collects coins, then opens and closes the
 * pause popup.
 */
#include "harness/world.h"
#include "platform/graphics/text.h"

TEST(ProvingGround, PlaysAndPauses) {
    World world("ProvingGround");
    world.Run(2);
    Node* ship = Scene::Find("Ship");
    world.Press({0, -3.5f});
    world.DragTo({-1.5f, -2.5f}, 0.5f);
    EXPECT_NEAR(ship->WorldPosition().x, -1.5f, 0.02f);   // the ship keeps its offset from the finger
    EXPECT_NEAR(ship->WorldPosition().y, -2, 0.02f);
    world.SaveScreenshot("proving-ground");
    // Four slow sweeps under fire from the ship, so that a drifter falls and its coins have time
    // to arrive.
    for (float side : {1.5f, -1.5f, 1.5f, -1.5f}) world.DragTo({side, -2.5f}, 2);
    world.Release();
    EXPECT_NE(Scene::Find("UICanvas/Purse/Text")->Get<Text>()->text, "0");

    world.Tap("UICanvas/Pause");
    world.Run(0.5f);
    double now = Time::Now();
    world.SaveScreenshot("proving-ground-pause");
    world.Run(0.5f);
    // Half a second of running must not move the game's clock.
    EXPECT_EQ(Time::Now(), now);
    world.Tap("UICanvas/Popup/Frame/Resume");
    world.Run(0.5f);
    EXPECT_GT(Time::Now(), now);
}
