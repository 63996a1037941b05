/*
 * Opens HomeScene and checks that tapping the Loot tab leaves TAB_PLAY as the current one, saving
 * a picture before and after.
 */
#include "ui/ui_home_controller.h"
#include "ui/ui_navigator_controller.h"
#include "world.h"

TEST(Home, ShowsWhatIsOpenAndSaysWhenTheRestOpens) {
    World world("HomeScene");
    world.Run(1);
    EXPECT_TRUE(UIHomeController::IsOpen());
    world.SavePicture("home");
    world.Tap("UICanvas/Layers/Navigator/Tabs/Loot");
    world.Run(0.4f);
    EXPECT_EQ(UIPlayerInfor::Instance()->curTab, TAB_TYPE::TAB_PLAY);
    world.SavePicture("home-locked");
}
