/*
 * Checks which analytics events the game logs, with which parameters and in what order. A
 * recording sink takes the place of the device's one, turns events into short strings and hands
 * them to the expectations. The fixture tests call the collectors directly and restart the game
 * around them, while the later tests mostly play through real scenes in a World. Names pile up
 * until they are taken, so a test takes and drops those of its preparations before the step it is
 * about. Parameters stay until the next event of the same name, so they can be checked later.
 */
#include "game/battle/modes/game_controller.h"
#include "game/core/event_dispatcher.h"
#include "game/data/game_data.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/screens/map/item_booster.h"
#include "game/screens/map/popup_level_confirm.h"
#include "game/screens/results/gold_offer.h"
#include "game/screens/results/popup_defeat.h"
#include "game/screens/results/popup_victory.h"
#include "game/screens/shop/loot_box_controller.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/services/analytics/analytic_in_game.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/session/check_live_time.h"
#include "game/ui/popup_not_enought.h"
#include "game/ui/screen_preview.h"
#include "harness/bot.h"
#include "harness/player.h"
#include "platform/io/files.h"

namespace {

using Collector = AnalyticDataCollector;

// Replaces the device's sink while it exists.
struct Recorder : AnalyticsSink {
    // The manager gets a bare pointer to this object, so the destructor has to take it back before
    // the object is gone.
    Recorder() { AnalyticsManager::SetSink(this); }
    ~Recorder() override { AnalyticsManager::SetSink(nullptr); }

    void Log(const AnalyticsEvent& event) override {
        // Thrown before anything is noted down, so a broken recorder keeps its old names and
        // parameters.
        if (isBroken) throw std::runtime_error("broken sink");
        // An event overwrites the parameters of an earlier one with the same name, so just the
        // newest can be checked.
        std::string& text = latest[event.name] = "";
        for (const auto& [name, value] : event.parameters)
            text += (text.empty() ? "" : " ") + name + "=" + value.Write();
        // Single quotes spare the expectations the escapes.
        std::ranges::replace(text, '"', '\'');
        // The number of coins varies, so a run of them is listed once.
        if (event.name != "earn_gold" || !names.ends_with("earn_gold"))
            names += (names.empty() ? "" : " ") + event.name;
    }
    void SetUserProperty(const std::string& name, const std::string& value) override {
        if (isBroken) throw std::runtime_error("broken sink");
        // A space follows the last value too, which is why the expected list ends in one. Other
        // properties are dropped.
        if (name == "checkPoint") checkPoints += value + " ";
    }
    // Empties the list as it reads it, so two calls split the events into before and after. The
    // parameters in latest stay.
    std::string TakeNames() { return std::exchange(names, ""); }
    // Passes if the text occurs anywhere in the parameters. An event that was never logged gets a
    // blank entry here and fails, with its name in the message.
    void ExpectIn(const std::string& event, const std::string& parameters) {
        EXPECT_PRED_FORMAT2(testing::IsSubstring, parameters, latest[event]) << event;
    }

    std::map<std::string, std::string> latest;   // parameters by event name
    std::string names, checkPoints;
    bool isBroken = false;
};

struct AnalyticsTest : PlayerTest {
    void SetUp() override { Launch(); }
    void Launch() {
        Restart();
        Node::Create("Player")->Add<UIPlayerInfor>()->Init();
    }
    // The quit notice goes out before the restart, as when a player closes the game, so what the
    // session holds in memory can still be saved.
    void QuitAndLaunch() {
        Scene::NotifyQuit();
        Launch();
    }
};

// Allows five seconds for the change of scene and then lets the new one settle. A failed assertion
// ends just this helper, and the calling test goes on.
void WaitForScene(World& world, const std::string& name) {
    ASSERT_TRUE(world.RunUntil([&] { return Scene::SceneName() == name; }, 5));
    world.Run(1.5f);
}

}   // namespace

// The sums behind the milestones must outlive the process. The 9000 coins from before the restart
// and the 21000 after it make 30000, which reaches two milestones at once; 21000 alone would reach
// one. The negative amount is neither logged nor deducted, or the sum would stop at 29995.
// Likewise 15 and 15 crystals pass 20, and 5 and 5 boxes make 10.
TEST_F(AnalyticsTest, MilestonesSurviveARestart) {
    Recorder sink;
    Collector::SpentGold(Spent_gold::upgrade, 9000);
    Collector::SpentGold(Spent_gold::upgrade, -5);
    Collector::OpenlootBox(15, 5, false, false);
    EXPECT_EQ(sink.TakeNames(), "spend_gold gacha_open_x5 spend_crystal open_5_gacha");
    QuitAndLaunch();
    // Drops what the quit and the launch logged.
    sink.TakeNames();
    Collector::SpentGold(Spent_gold::booster, 21000);
    // One more coin repeats the first milestone but not the second.
    Collector::SpentGold(Spent_gold::booster, 1);
    EXPECT_EQ(sink.TakeNames(), "spent_10k_golds spent_30k_golds spend_gold spent_10k_golds spend_gold");
    Collector::OpenlootBox(15, 5, false, false);
    EXPECT_EQ(sink.TakeNames(), "gacha_open_x5 spent_20_crystals spend_crystal open_5_gacha open_10_gacha");
    EXPECT_EQ(sink.latest["spend_crystal"], "source='gacha_x5' amount=15");
}

// The totals can be traced to the calls: 30 and 100 coins make gold_earned=130, and the upgrade
// makes gold_spent=50. A hard mode game counts under games_played_hard and leaves games_played at
// 0.
TEST_F(AnalyticsTest, TheNextLaunchReportsTheSession) {
    Recorder sink;
    Collector::PlayNewGame(PlayMode::hardmode);
    Collector::EndCampaign(true, 30, 100, 2, 3, true);
    Collector::UpgradeShip(50, 0);
    // One day serves two expectations: the session's duration of 86400 seconds and the retent_1
    // event.
    Clock::Advance(Clock::secondsPerDay);
    sink.TakeNames();
    QuitAndLaunch();
    EXPECT_EQ(sink.TakeNames(), "end_session_1 end_session_2 start_session retent_1");
    // The last events are listed newest first: the upgrade's spending, then the crystals from the
    // campaign.
    sink.ExpectIn("end_session_1", "ship8_level=0 last_event_1='spend_gold' last_event_2='earn_crystal'");
    EXPECT_EQ(sink.latest["end_session_2"],
              "gold_earned=130 gem_earned=2 stars_collected=3 session_count=1 duration_session=86400 gold_spent=50 "
              "gems_spent=0 upgrade_times=1 view_videos_revive=0 view_videos_gacha=0 view_videos_bonus=0 "
              "view_videos_supplyshop=0 view_videos_quest=0 games_played=0 games_win=0 games_lose=0 endless_played=0 "
              "games_played_hard=1 games_played_hard_win=1 games_played_hard_lose=0");
}

TEST_F(AnalyticsTest, ABossLevelReportsDeathsAndRevives) {
    Recorder sink;
    Collector::LevelStart(8);
    // Five deaths, but the reports have four places for boss phases: the fifth phase is added to
    // the fourth, hence die_at_phase_4=2.
    for (int death = 1; death <= 5; ++death) {
        AnalyticInGame::Die(death);
        AnalyticInGame::DieAtBossPhase(death);
    }
    AnalyticInGame::UseShip(1, 0);
    AnalyticInGame::UseShip(4, 0);
    AnalyticInGame::Revive(false, 2);
    // The prices of both revives are summed, 2 and 8 making revive_gem=10, and the two together
    // yield a single spend_crystal event.
    AnalyticInGame::Revive(false, 8);
    AnalyticInGame::SetBossMiniBossDuration(WaveType::Boss, 12.5f);
    AnalyticsManager::HardLevelEnd("lose", 0, "ingame");
    AnalyticsManager::CustomLevelEnd(8, "lose", 2, true);
    EXPECT_EQ(sink.TakeNames(), "spend_crystal hard_level_end hard_level_8");
    sink.ExpectIn("hard_level_end", "ship_used='VALIANT' ship_used='VALIANT' ship_used_2='na' ship_used_3='na'");
    sink.ExpectIn("hard_level_end", "revive_ads=0 revive_gem=10 revive_times=2");
    sink.ExpectIn("hard_level_8",
                  "death_point_4=4 revive=2 duration_boss=12.5 die_at_phase_1=1 die_at_phase_2=1 die_at_phase_3=1 "
                  "die_at_phase_4=2");
}

TEST_F(AnalyticsTest, TheDeviceKeepsTheNewestEvents) {
    std::string file = DataFolder() + "/analytics.json";
    // No Recorder here: the events must reach the device's own sink, which is what is tested.
    for (int level = 1; level <= 300; ++level) AnalyticsManager::ShowAdsRevive(level);
    EXPECT_TRUE(IsFileMissing(file));   // logging doesn't touch the disk
    QuitAndLaunch();
    const auto& events = AnalyticsManager::DeviceSink()->Events();
    ASSERT_EQ(events.size(), DeviceAnalyticsSink::capacity);
    // The oldest events go first. Levels 104 to 300 are 197 events, and with the launch's three
    // that makes 200.
    EXPECT_EQ(events.front().parameters.at(0).value.AsInt(), 104);   // the launch added three
    // The first text breaks off in the middle; the second is valid JSON with entries of the wrong
    // kinds. Both must load as an empty list instead of throwing.
    for (const char* damaged : {"{\"events\": [", "{\"events\": [3, {\"parameters\": 1}], \"properties\": [7]}"}) {
        WriteFile(file, damaged);
        EXPECT_TRUE(DeviceAnalyticsSink(file).Events().empty());
    }
}

// The sink throws both for properties and for events. The manager has to catch that and report it
// as an error, and the names of recent events must be remembered all the same.
TEST(Analytics, ABrokenSinkNeverReachesTheCaller) {
    World world;
    world.ExpectError("Analytics Exception: broken sink");
    Recorder sink;
    sink.isBroken = true;
    AnalyticsManager::SetCheckPoint(3);
    for (int day = 0; day <= 10; ++day) AnalyticsManager::Retent(day);
    // Index 0 is the newest, so after day 10 the event of day 1 is at index 9. Nothing is kept
    // beyond it.
    EXPECT_EQ(AnalyticsManager::GetRecentEventName(9), "retent_1");
    EXPECT_EQ(AnalyticsManager::GetRecentEventName(10), "null");
}

// The direct points are static values that outlive a scene. The test plants a stale one before
// each visit from the home screen, and the reported one must come from the way the player really
// took.
TEST(Analytics, EntryPointsAreNotLeftOverFromAnEarlierVisit) {
    Recorder sink;
    World world;
    ScreenPreview{.levelsWon = 13}.Prepare();
    auto visitFromHome = [&](const char* button) {
        world.LoadScene("HomeScene");
        world.Run(1);
        world.Tap(button);
        world.Run(1);
    };
    Collector::endlessDirectPoint = DirectPoint::replay;
    visitFromHome("Endless");
    world.Tap(Scene::Find("EndlessPage")->Child("Start"));
    WaitForScene(world, "SceneEndless");
    sink.ExpectIn("endless_play", "direct_point='map'");

    Collector::upgradeDirectPoint = DirectPoint::defeat_popup;
    visitFromHome("Upgrade");
    sink.ExpectIn("upgrade_enter", "direct_point='upgrade'");
    // Going on from the upgrade screen must name that screen as the origin, not the home screen.
    world.Tap("Quests");
    sink.ExpectIn("quest_enter", "direct_point='nav_upgrade'");
}

TEST(Analytics, LeavingAnEndlessRunReportsItsEnd) {
    Recorder sink;
    World world;
    ScreenPreview{.levelsWon = 13}.Prepare();
    // Set before the scene is loaded, so the battle starts in this mode.
    UIPlayerInfor::Instance()->SetCurrentModePlay(MODE_PLAY::ENDLESS);
    world.LoadScene("SceneEndless");
    world.Run(4);
    // The run is left, not lost, and must still log its end.
    GameController::Instance()->LeaveBattle();
    sink.ExpectIn("endless_end", "dead_point=1");
}

TEST(Analytics, TheBoxVideoIsReportedWheneverItsBoxIsShown) {
    Recorder sink;
    World world;
    ScreenPreview{.levelsWon = 13}.Prepare();
    DataKeeper& save = Save();
    // Takes away as many boxes as there are, leaving none free.
    save.AddFreeSupplyBox(-save.GetNumberSupplyBox());
    world.LoadScene("HomeScene");
    world.Run(1);
    UINavigatorController::Instance()->SwitchTab(TAB_TYPE::TAB_GACHA);
    world.Run(1);
    // A substring, because leaving the home tab may log events of its own around these two.
    EXPECT_PRED_FORMAT2(testing::IsSubstring, "gacha_enter show_ads_gacha", sink.TakeNames());
    // Coming back to box 0 counts as a new showing, while box 1 has no video to report.
    for (auto [box, events] : {std::pair{0, "show_ads_gacha"}, {1, ""}, {0, "show_ads_gacha"}}) {
        LootBoxController::Instance()->SelectBox_OnClick(box);
        world.Run(0.5f);
        EXPECT_EQ(sink.TakeNames(), events);
    }
}

// Ends in the shop.
void BuyABoosterWithoutGold(PopupLevelConfirm& popup) {
    // With no shields and no gold, choosing the booster means buying it and failing, which opens
    // the popup whose middle button leads to the shop.
    Save().SetCurrentLevelUnlock(10);
    Save().AddBoosterShield(-Save().BoosterShieldCount());
    Save().AddGold(-Save().Gold());
    // The save was changed behind the screen's back, so the displays have to be told.
    PostEvent(EventID::UpdateGoldAndRuby);
    popup.GetNode()->GetInChildren<ItemBooster>()->SelectItem();
    PopupNotEnought::GetInstance()->Switch_Center_OnClick();
}

// Retry reports the victory at once, and leaving the next popup must not repeat it. Going to the
// next level holds the report back until that popup is left, by whichever way.
TEST(Analytics, AVictoryIsReportedOnceHoweverItIsLeft) {
    const struct {
        void (PopupVictory::*button)();
        const char* atOnce;
        // A std::function, since the cases mix member functions of the popup with a free function.
        std::function<void(PopupLevelConfirm&)> leave;
        const char* onLeaving;
    } cases[] = {
        {&PopupVictory::Retry_OnClick, "level_1 level_end", &PopupLevelConfirm::Dismiss, ""},
        {&PopupVictory::Retry_OnClick, "level_1 level_end", &PopupLevelConfirm::Upgrade_OnClick, ""},
        {&PopupVictory::NextLevel_Onclick, "", &PopupLevelConfirm::Dismiss, "level_end level_1"},
        {&PopupVictory::NextLevel_Onclick, "", &PopupLevelConfirm::Upgrade_OnClick, "level_end level_1"},
        {&PopupVictory::NextLevel_Onclick, "", BuyABoosterWithoutGold, "level_end level_1"},
    };
    for (const auto& [button, atOnce, leave, onLeaving] : cases) {
        Recorder sink;
        World world;
        UIPlayerInfor::Instance()->SetCurrentLevel(1);
        UIPlayerInfor::Instance()->SetCurrentModePlay(MODE_PLAY::CAMPAIGN);
        world.LoadScene("SceneInGame");
        world.Run(4);
        GameController::Instance()->GameWin();
        // The gold offer marks the point at which the results have been played out. The events up
        // to there are dropped below.
        ASSERT_TRUE(world.RunUntil([] { return Scene::Find<GoldOffer>() != nullptr; }, 20));
        sink.TakeNames();
        (Scene::Find<PopupVictory>()->*button)();
        world.Run(0.5f);
        EXPECT_EQ(sink.TakeNames(), atOnce);
        // The world doesn't run between this call and the check, so the report must be logged
        // within the call itself.
        leave(*PopupLevelConfirm::GetInstance());
        EXPECT_EQ(sink.TakeNames(), onLeaving);
    }
}

// Fifteen minutes on the clock: wins level 1, upgrades, loses level 2, retries it, and gives up.
TEST(LongAnalytics, FirstQuarterOfAnHour) {
    Recorder sink;
    World world;
    EXPECT_EQ(sink.TakeNames(), "start_session");
    world.LoadScene("StartingScene");
    // A new player goes from the starting scene straight into level 1.
    WaitForScene(world, "SceneInGame");
    sink.TakeNames();
    EXPECT_EQ(sink.latest["level_start"], "direct_point='map' level=1 played_times=0");
    // Durations follow the clock, which playing doesn't move: the level lasts 200 seconds however
    // long the bot needs. With 350 for each of the two later tries, the session comes to 900.
    Clock::Advance(200);
    Bot bot(world);
    while (!Scene::Find<PopupVictory>() && Time::Now() < 240) bot.Play();
    world.Release();
    ASSERT_TRUE(Scene::Find<PopupVictory>());
    world.Run(9);
    Scene::Find<PopupVictory>()->BackMenu_OnClick();
    WaitForScene(world, "HomeScene");
    EXPECT_EQ(sink.checkPoints,
              "lv1loading lv1intro lv1w1start lv1w1 lv1w2start lv1w2 lv1w3start lv1w3 lv1w4start lv1w4 lv1ending "
              "lv1finished passlv1 ");
    EXPECT_EQ(sink.TakeNames(), "earn_gold showAdsBonus level_end level_1 map_enter");
    sink.ExpectIn("level_end", "level=1 result='win' session_count=1 ship_used='VALIANT' ship_level='1'");
    sink.ExpectIn("level_end", "duration=200 booster_shield=0");
    // The try that just ended is counted here, whereas level_start reported 0 for the same try.
    sink.ExpectIn("level_end", "played_times=1 direct_point_out='levelmap'");
    EXPECT_EQ(sink.latest["map_enter"], "direct_point='endlevel'");

    UIPlayerInfor& player = *UIPlayerInfor::Instance();
    // Adds the price of the upgrade, so that it can't fail for lack of gold.
    player.AddGold(player.GetGoldForLevelUp(0));
    ASSERT_TRUE(player.UpgradeShip(0));
    sink.ExpectIn("upgrade_ship", "gem_used=0 level_before=1 level_after=2 not_enough=''");
    // Starts the level from the open popup with one active shield, which level_end has to show as
    // booster_shield=1.
    auto play = [&] {
        world.Run(1);
        Save().AddBoosterShield(1);
        player.SetActiveBoost(BOOSTER_TYPE::SHIELD, true);
        world.Tap(PopupLevelConfirm::GetInstance()->GetNode()->FindDescendant("Play"));
        world.Run(4);
        Clock::Advance(350);
    };
    PopupLevelConfirm::GetInstance()->ShowPopup(2, MODE_PLAY::CAMPAIGN);
    PopupLevelConfirm::OpenPopup();
    play();
    EXPECT_EQ(sink.TakeNames(), "spend_gold upgrade_ship map_exit map_exit level_start");
    GameController::Instance()->GameLose();
    GameController::Instance()->LoseBattle(true);
    world.Run(4);
    Scene::Find<PopupDefeat>()->Retry_Onclick();
    play();
    EXPECT_EQ(sink.TakeNames(), "show_ads_booster showAdsRevive level_end level_2 map_exit level_start");
    sink.ExpectIn("level_end", "duration=350 booster_shield=1");
    sink.ExpectIn("level_2", "result='lose' played_times=1 duration=350 death_point_1=1 death_point_2=0");
    EXPECT_EQ(sink.latest["level_start"], "direct_point='previous_level' level=2 played_times=1");

    CheckLiveTime::SetShownUnlocks();   // or leaving leads to the home screen
    GameController::Instance()->LeaveBattle();
    WaitForScene(world, "HomeScene");
    EXPECT_EQ(sink.TakeNames(), "level_end level_2 map_enter");
    // The death of the earlier try must not carry over into this one.
    sink.ExpectIn("level_2", "result='exit' played_times=2 duration=350 death_point_1=0");

    Scene::NotifyQuit();
    // Initialises the data and then the player again, as a launch does, which brings out the
    // report of the session that was quit.
    GameData::Instance()->Init();
    player.Init();
    sink.ExpectIn("end_session_2", "duration_session=900");
    // The try that was given up counts as played, but neither as won nor as lost.
    sink.ExpectIn("end_session_2", "games_played=3 games_win=1 games_lose=1");
}
