/*
 * Drives the home screen, the level map and the start-up scene through a World, much as a player
 * would. A test puts the saved progress, flags and clock in place, loads a scene, lets simulated
 * time pass with Run or RunUntil, and then taps nodes or calls handlers. It judges the outcome by
 * singletons, label texts and the scene name. Progress and popup flags are set before LoadScene,
 * because what opens first depends on them.
 */
#include "game/core/app_settings.h"
#include "game/core/event_dispatcher.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/screens/home/ui_home_controller.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/screens/map/popup_level_confirm.h"
#include "game/screens/map/ui_campaign_controller.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/session/notification_manager.h"
#include "game/ui/base_box.h"
#include "game/ui/create_toast_message.h"
#include "game/ui/popup_manager.h"
#include "game/ui/tooltips.h"
#include "harness/test_service.h"
#include "harness/world.h"
#include "platform/base/clock.h"
#include "platform/input/keys.h"
#include "platform/io/preferences.h"
#include "platform/net/web.h"
#include "platform/ui/layout.h"
#include "platform/ui/scroll_view.h"
#include "platform/ui/toast.h"
#include "platform/ui/tooltip.h"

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

// The tooltip is recognised only by its text: it repeats the hint that the card already shows, so
// the count must go from one to two.
TEST(Home, LockedOfferSaysWhenTheShopOpens) {
    World world("HomeScene");
    world.Run(1);
    const std::string hint = GetToolTipContentProgression(UNLOCK_PROGRESS::UNLOCK_SHOP);
    auto countHints = [&] {
        return std::ranges::count_if(Scene::FindAll<Text>(), [&](const Text* label) { return label->text == hint; });
    };
    EXPECT_EQ(countHints(), 1) << "the card itself";
    world.Tap(UIHomeController::Instance()->GetNode()->Child("Offers/Soon"));
    world.Run(0.4f);
    EXPECT_EQ(countHints(), 2) << "the tooltip too";
}

// Without a gift to show, the popup sequence still reaches its offers.
TEST(Home, ShowsPopupsInSequence) {
    // lastStep is where indexShowPopupOnHome must stand once the sequence has run: 2 when the
    // session has just started, 3 when the player returns from a battle.
    struct Case {
        bool isAfterBattle;
        int lastStep;
    };
    for (Case row : {Case{false, 2}, Case{true, 3}}) {
        World world;
        // With the gift not yet shown but its quest removed, the sequence has to get past the gift
        // because there is nothing to give, not because it was shown earlier.
        CheckLiveTime::isDailyGiftShowed = false;
        GameData::Instance()->questKeeper()->RemoveDailyGiftQuest();
        // Exactly one of the two flags is on in each row. Both must be off at the end, so the
        // sequence uses up the flag that started it.
        Static::flags.canShowPopupCustomOfferSessionStart = !row.isAfterBattle;
        Static::flags.canShowPopupCustomOfferBackToMain = row.isAfterBattle;
        world.LoadScene("HomeScene");
        world.Run(0.7f);
        EXPECT_EQ(Static::flags.indexShowPopupOnHome, row.lastStep);
        EXPECT_FALSE(Static::flags.canShowPopupCustomOfferSessionStart);
        EXPECT_FALSE(Static::flags.canShowPopupCustomOfferBackToMain);
    }
}

// Whichever popup opens by itself, no lesson begins before it, no offer moves aside and the tab is lit at once.
TEST(Home, FirstPictureStaysUntilThePopup) {
    constexpr int levelsWon = 20;
    // The lambdas capture nothing, since they are stored as plain function pointers. Each one
    // changes the shared set-up just enough to make a different popup the first to open.
    const std::pair<const char*, void (*)()> firstPopups[] = {
        {"offer", [] { GameData::Instance()->questKeeper()->RemoveDailyGiftQuest(); }},
        {"daily gift", [] {}},
        {"licence",
         [] {
             GameData::Instance()->questKeeper()->RemoveDailyGiftQuest();
             Save().CreateSubscriptionPackPurchaseTime();
             Clock::Advance(Clock::secondsPerDay);
         }},
        {"daily gift below a gift for a purchase", [] { Save().Purchase("rare_evolve_pack_10", 0, 9.99f, 0); }},
        {"offer after a battle", [] { Static::flags.canShowPopupCustomOfferBackToMain = true; }}};
    for (const auto& [name, prepare] : firstPopups) {
        SCOPED_TRACE(name);
        World world;
        for (int level = 1; level <= levelsWon; ++level)
            Save().UpdateLevelProgress(level, true, true, true, true, false);
        Save().SetCurrentLevelUnlock(levelsWon);
        Save().SetFirstTimeProgression("UNLOCK_UPGRADESHIP");
        Save().SetGetStaterPack1stWinLevel(1);   // so that there is an offer
        Save().ChangeEnableTutorial(true);
        Save().ChangeTutorialQueue(TutorialData::Gacha, true);
        CheckLiveTime::isDailyGiftShowed = false;
        Static::flags.useCustomOffers = true;
        // Runs after the shared set-up, so that it can override it, and before the scene loads, so
        // that the home screen already sees the result.
        prepare();
        world.LoadScene("HomeScene");
        // A single frame, because the checks below concern the very first picture: the Play tab
        // may not start unlit and be corrected later.
        world.Run(Time::frame);
        const Node* tab = Scene::Find("UICanvas/Layers/Navigator/Tabs/Play");
        EXPECT_FALSE(tab->Child("Off")->IsActive());
        const auto* supply = UIHomeController::Instance()->GetNode()->Child("Offers/Supply")->Get<Layout>();
        const float width = supply->Size().x;
        // The condition doubles as a check on each poll, including the one that first sees another
        // layer on top. Until then no tutorial marker may exist and the offer must keep the width
        // it had in the first frame.
        EXPECT_TRUE(world.RunUntil(
            [&] {
                EXPECT_FALSE(Scene::Find("TutorialMarker(Clone)"));
                EXPECT_EQ(supply->Size().x, width);
                return LayerManager::Instance()->Top() != UIHomeController::Instance();
            },
            1));
    }
}

// A battle's popup may request a tab that isn't available yet.
TEST(Home, LockedTabFallsBackToHome) {
    // The world starts without a scene, so that the tab can be requested before the home screen
    // opens and reads it.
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
    // Must stop the test on failure, because the next line uses the popup's instance.
    ASSERT_TRUE(PopupLevelConfirm::IsOpen());
    PopupLevelConfirm::GetInstance()->Play_OnClick();
    EXPECT_TRUE(world.RunUntil([] { return Scene::SceneName() == "SceneInGame"; }, 3));
    // Lets the battle scene run for a second, so that a failure in its first frames shows up here
    // too.
    world.Run(1);
}

TEST(Home, MapMarksTheNextLevelUntilAllAreWon) {
    using enum MODE_PLAY;
    // Each row holds the mode, the number of levels won and the label expected on the marked node.
    // Winning 30 levels marks "31"; an empty label means that no node may be marked, as after the
    // last level of a mode.
    const std::tuple<MODE_PLAY, int, std::string> cases[] = {{CAMPAIGN, 30, "31"},
                                                             {CAMPAIGN, 31, "32"},   // a boss
                                                             {CAMPAIGN, Static::maxLevel, ""},
                                                             {HARD_CAMPAIGN, 7, "8"},
                                                             {HARD_CAMPAIGN, Static::maxHardModeLevel, ""}};
    // One world serves all rows, so progress adds up. This works because the level counts rise
    // within each mode, and the hard mode keeps its progress apart through the last argument of
    // UpdateLevelProgress.
    World world;
    CheckLiveTime::isDailyGiftShowed = true;
    for (const auto& [mode, levelsWon, marked] : cases) {
        SCOPED_TRACE(levelsWon);
        for (int level = 1; level <= levelsWon; ++level)
            Save().UpdateLevelProgress(level, true, true, true, true, mode == HARD_CAMPAIGN);
        Save().SetCurrentLevelUnlock(levelsWon);
        world.LoadScene("HomeScene");
        world.Run(0.3f);
        UINavigatorController::Instance()->SwitchToPlay(mode);
        world.Run(0.3f);
        const Node* next = Scene::Find<UICampaignController>()->GetNode()->FindDescendant("LevelNodeNext(Clone)");
        // Compares presence with expectation in both directions: a missing marker and a surplus
        // one both fail. After that, null simply means that all levels are won.
        ASSERT_EQ(next != nullptr, !marked.empty());
        if (!next) continue;
        EXPECT_EQ(next->Child("lb_level")->Get<Text>()->text, marked);
        EXPECT_GE(next->Child("Ring")->Get<Sprite>()->Size().x, next->Child("Face")->Get<Sprite>()->Size().x);
    }
}

TEST(StartUp, FirstSceneDependsOnProgress) {
    World world;
    struct Case {
        int lastLevel;
        const char* scene;
    };
    // The rows share one world, so the row without progress has to come first: PlayLevel in the
    // second row would otherwise leave a level behind for it.
    for (Case start : {Case{0, "SceneInGame"}, Case{3, "HomeScene"}}) {
        if (start.lastLevel) Save().PlayLevel(start.lastLevel);
        world.LoadScene("StartingScene");
        world.Run(1.2f);
        world.SaveScreenshot("first-picture");
        // Together with the 1.2 seconds above, the next scene has to appear within 3 seconds of
        // loading.
        EXPECT_TRUE(world.RunUntil([&] { return Scene::SceneName() == start.scene; }, 1.8f)) << start.scene;
    }
}

// The account starts with 100 gold: 100 + 2010 = 2,110, and 2,110 - 600 = 1,510.
TEST(Home, CounterEndsOnTheStoredBalance) {
    World world("HomeScene");
    world.Run(0.5f);
    Text* label = Scene::Find("UICanvas/Layers/Navigator/Header/Gold/Text")->Get<Text>();
    UIPlayerInfor::Instance()->AddGold(2010);
    world.Run(0.1f);
    EXPECT_NE(label->text, "2,110");   // still counting
    // The second change arrives while the label still counts towards 2,110. The counter has to
    // turn to the new target instead of finishing the old one or adding both.
    UIPlayerInfor::Instance()->AddGold(-600);
    world.Run(1);
    EXPECT_EQ(label->text, "1,510");
}

TEST(Home, BackKeyClosesToastFirst) {
    World world("HomeScene");
    world.Run(0.5f);
    CreateToastMessage::Instance().ShowMessage("lb_inform", 10);
    world.Run(0.5f);
    Keys::Press(Key::Back);
    world.Run(0.5f);
    EXPECT_FALSE(Scene::Find<Toast>());
    // One key press may close only one thing. The toast takes it, so the home screen stays on top.
    EXPECT_EQ(LayerManager::Instance()->Top(), UIHomeController::GetInstance());
}

TEST(Home, LockedModeIsExplainedWhilePressedAndTwoSecondsLonger) {
    World world("HomeScene");
    world.Run(1.5f);
    world.Press(Scene::Find<FeatureLock>()->GetNode()->WorldPosition());
    world.Run(3);
    world.Release();
    // 1.8 seconds after the release the tooltip must still be there, and 0.7 seconds later, at
    // 2.5, it must be gone. The two checks enclose the limit of two seconds without depending on
    // an exact frame.
    world.Run(1.8f);
    EXPECT_TRUE(Scene::Find<Tooltip>());
    world.Run(0.7f);
    EXPECT_FALSE(Scene::Find<Tooltip>());
}

TEST(Home, MapScrollsByWheelAndExplainsLockedLevels) {
    World world("HomeScene");
    world.Run(0.5f);
    UINavigatorController::Instance()->SwitchToPlay(MODE_PLAY::CAMPAIGN);
    world.Run(1.5f);
    auto* map = Scene::Find<ScrollView>();
    world.Tap(map->Content()->Child(size_t{4}));   // level 3, after the two paths
    world.Run(0.3f);
    EXPECT_FALSE(PopupLevelConfirm::IsOpen());
    ASSERT_TRUE(Scene::Find<Tooltip>());
    // The tooltip has to vanish while the event is being posted, as no frame runs before the next
    // check.
    PostEvent(EventID::NOTI_HIDE_TOOL_TIP);
    EXPECT_FALSE(Scene::Find<Tooltip>());

    float offset = map->Offset();
    Touch::Wheel({0, 0}, -2);
    world.Run(1);
    // A wheel step of -2 must lower the offset by more than 200 within a second, so a token
    // movement is not enough.
    EXPECT_LT(map->Offset(), offset - 200);
}

TEST(StartUp, BoundsWaitsForTheServerButNotForThePlayer) {
    using Status = MyPlayFabManager::Status;
    auto isStarting = [] { return Scene::SceneName() == "StartingScene"; };
    {
        World world;
        world.Service().SetNetwork(Network::Silent);
        world.LoadScene("StartingScene");
        world.Run(5.5f);
        // With a silent server the start-up scene is still waiting after 5.5 seconds and has given
        // up by 7.5, with the login counted as failed.
        EXPECT_TRUE(isStarting());
        EXPECT_TRUE(NotificationManager::HasInstance());
        world.Run(2);
        EXPECT_FALSE(isStarting());
        EXPECT_EQ(MyPlayFabManager::Instance().statusLogin, Status::Failed);
    }
    World world;
    world.Service().Publish(R"({"titleData": {"AndroidVersion": "61"}})");   // opens the update panel
    world.LoadScene("StartingScene");
    // Far longer than the limit for the server: once the update panel is open, the scene waits for
    // the player's decision without a limit of that kind.
    world.Run(20);
    EXPECT_TRUE(isStarting());
}

TEST(StartUp, HomeOffersTheVersionInThePublishedTable) {
    World world;
    // A header line, then a row that carries this game's own identifier and the offered version
    // 9.0.
    std::string table = "header\ngame," + AppSettings::Instance().identifier + ",9.0,,";
    Web::SetFake(Web::Fake{.respond = [table](const std::string&) { return WebResponse{true, table}; }});
    // With a level played, start-up leads to the home screen instead of straight into a battle.
    Save().PlayLevel(1);
    world.LoadScene("StartingScene");
    ASSERT_TRUE(world.RunUntil([] { return Scene::SceneName() == "HomeScene"; }, 5));
    // The offer may not be there the moment the home screen appears; it has to follow within 2.5
    // seconds.
    EXPECT_FALSE(BaseBox::CurrentBaseBox());
    world.Run(2.5f);
    EXPECT_TRUE(BaseBox::CurrentBaseBox());
}

TEST(StartUp, TestModeAsksForTheMode) {
    World world;
    Preferences::Set("testmode", 1);
    world.LoadScene("StartingScene");
    world.Run(5);
    // In test mode the start-up scene does not move on by itself within 5 seconds, but keeps a
    // popup open.
    EXPECT_EQ(Scene::SceneName(), "StartingScene");
    EXPECT_TRUE(PopupManager::IsShowing());
}
