#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/screens/home/ui_home_controller.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/screens/map/popup_level_confirm.h"
#include "harness/world.h"

TEST(Home, LockedTabDoesNotOpen) {
    World world("HomeScene");
    world.Run(1);
    EXPECT_TRUE(UIHomeController::IsOpen());
    world.SaveScreenshot("home");
    world.Tap("UICanvas/Layers/Navigator/Tabs/Loot");
    world.Run(0.4f);
    EXPECT_EQ(UIPlayerInfor::Instance()->curTab, TAB_TYPE::TAB_PLAY);
    world.SaveScreenshot("home-locked");
}

// The popup sequence starts with the daily gift and ends with the post-battle offer.
TEST(Home, ShowsPopupsInSequence) {
    struct Case {
        bool isAfterBattle;
        int lastStep;
    };
    for (Case row : {Case{false, 2}, Case{true, 3}}) {
        World world;
        Static::flags.canShowPopupCustomOfferSessionStart = !row.isAfterBattle;
        Static::flags.canShowPopupCustomOfferBackToMain = row.isAfterBattle;
        world.LoadScene("HomeScene");
        world.Run(0.7f);
        EXPECT_EQ(Static::flags.indexShowPopupOnHome, row.lastStep);
        EXPECT_FALSE(Static::flags.canShowPopupCustomOfferSessionStart);
        EXPECT_FALSE(Static::flags.canShowPopupCustomOfferBackToMain);
    }
}

// A battle's popup may request a tab that isn't available yet.
TEST(Home, LockedTabFallsBackToHome) {
    World world;
    UIPlayerInfor::Instance()->curTab = TAB_TYPE::TAB_UPGRADE;
    world.LoadScene("HomeScene");
    world.Run(0.3f);
    EXPECT_TRUE(UIHomeController::IsOpen());
    EXPECT_EQ(UIPlayerInfor::Instance()->curTab, TAB_TYPE::TAB_PLAY);
}

TEST(Home, StartsLevelFromMap) {
    World world("HomeScene");
    world.Run(0.5f);
    world.Tap("UICanvas/Layers/Home(Clone)/Play");
    world.Run(0.5f);
    world.SaveScreenshot("level-map");
    Node* content = Scene::Find("UICanvas")->FindDescendant("Content");
    world.Tap(content->FindDescendant("LevelNodeNext(Clone)"));
    world.Run(0.5f);
    world.SaveScreenshot("level-confirm");
    ASSERT_TRUE(PopupLevelConfirm::IsOpen());
    PopupLevelConfirm::GetInstance()->Play_OnClick();
    EXPECT_TRUE(world.RunUntil([] { return Scene::SceneName() == "SceneInGame"; }, 3));
    world.Run(1);
}

TEST(StartUp, FirstSceneDependsOnProgress) {
    World world;
    struct Case {
        int lastLevel;
        const char* scene;
    };
    for (Case start : {Case{0, "SceneInGame"}, Case{3, "HomeScene"}}) {
        if (start.lastLevel) GameData::Instance()->dataKeeper()->PlayLevel(start.lastLevel);
        world.LoadScene("StartingScene");
        world.Run(1.2f);
        world.SaveScreenshot("first-picture");
        EXPECT_TRUE(world.RunUntil([&] { return Scene::SceneName() == start.scene; }, 1.8f)) << start.scene;
    }
}
