#include <gtest/gtest.h>

#include "game/app/managers.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/screens/duel/league/pvp_ranking_panel.h"
#include "game/screens/duel/tab_pvp_mode.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/screens/shop/shop_screen.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/online_service.h"
#include "game/ui/base_box.h"
#include "harness/test_service.h"
#include "harness/world.h"
#include "platform/base/clock.h"
#include "platform/io/preferences.h"
#include "platform/ui/list.h"

namespace {

struct LeagueScreens : testing::Test {
    LeagueScreens() {
        StartOnline();
        world.Run(0.3f);
    }

    void OpenTab() {
        world.LoadScene("HomeScene");
        world.Run(0.3f);
        UINavigatorController::Instance()->SwitchToPlayPvP();
        world.Run(0.8f);
    }
    void Win(int points) {
        Connection& service = OnlineService::Main();
        const auto call = service.Call(
            protocol::RunFunction{"AddScorePvP", WriteRecord(protocol::ScoreChange{points, service.AccountId()})});
        protocol::LeagueScore total;
        ASSERT_FALSE(protocol::Read(TestDevice::Await(call).result, total));
        PlumDataManager::SetPvPLeagueCacheValue(total.version, total.currentScore);
    }
    static std::string OpenBox() {
        const std::string name = BaseBox::CurrentBaseBox() ? BaseBox::CurrentBaseBox()->GetNode()->name : "";
        return name.substr(0, name.find('('));
    }
    void CloseBox() {
        BaseBox::CurrentBaseBox()->OnBack();
        world.Run(0.6f);
    }
    void ClaimFirstPrize() {
        OpenTab();
        CloseBox();   // it announces the season
        Win(40);
        Win(10);
        OpenTab();
        CloseBox();
    }
    static int Gold() { return Save().Gold(); }
    static RankingBoard& Board() { return *TabPvPMode::Instance()->GetNode()->GetInChildren<RankingBoard>(); }

    World world;
};

}   // namespace

TEST_F(LeagueScreens, PrizesArePaidOnceHoweverTheBoxIsLeft) {
    OpenTab();
    ASSERT_EQ(OpenBox(), "ResetRankBox");
    CloseBox();
    const int gold = Gold();

    Win(40);
    Win(10);
    OpenTab();
    ASSERT_EQ(OpenBox(), "SeasonGiftBox");
    OpenTab();   // left without closing it
    ASSERT_EQ(OpenBox(), "SeasonGiftBox");
    EXPECT_EQ(Gold(), gold);
    world.Tap("Claim");
    world.Tap("Claim");
    CloseBox();
    OpenTab();
    EXPECT_EQ(OpenBox(), "");
    EXPECT_EQ(Gold(), gold + 500);

    Win(40);
    Win(20);
    Clock::Advance(90 * Clock::secondsPerDay);
    OpenTab();
    ASSERT_EQ(OpenBox(), "SeasonGiftBox");
    CloseBox();
    ASSERT_EQ(OpenBox(), "ResetRankBox");
    OpenTab();
    EXPECT_EQ(OpenBox(), "");
    EXPECT_EQ(Gold(), gold + 500 + 800);
    EXPECT_EQ(PlumDataManager::CachedPoints(), 0);
}

TEST_F(LeagueScreens, AnAccountIsPaidOnceWhateverTheDeviceRemembers) {
    OpenTab();
    CloseBox();
    Win(40);
    Win(10);
    OpenTab();
    ASSERT_EQ(OpenBox(), "SeasonGiftBox");
    CloseBox();
    for (const char* prefix : {"PVP_LEAGUE_", "PVP_LEADERBOARD_"}) Preferences::Take(prefix);   // as on a new device
    OpenTab();
    EXPECT_EQ(OpenBox(), "");
    EXPECT_EQ(PlumDataManager::PvPLeagueLeaderBoardVersion(), 1);

    Win(40);
    Win(20);
    OpenTab();
    EXPECT_EQ(OpenBox(), "SeasonGiftBox");
}

TEST_F(LeagueScreens, TwoDevicesOfAnAccountLoseNoPrizeAndArePaidOnce) {
    constexpr int season = 28 * Clock::secondsPerDay;
    auto settleOnOtherDevice = [&](const char* record) {
        MyPlayFabManager::UpdateUserData(false, "PvPLeagueSettled", record, [](bool) {});
        world.Run(0.2f);
    };
    ClaimFirstPrize();
    const int gold = Gold();

    Win(40);
    Win(20);
    Clock::Advance(season);
    settleOnOtherDevice(R"({"season": 2, "left": [{"season": 1, "rewardIndex": 1}]})");
    OpenTab();
    ASSERT_EQ(OpenBox(), "SeasonGiftBox") << "the last climb, which only this device knows of";
    CloseBox();
    CloseBox();
    EXPECT_EQ(Gold(), gold + 800);

    Clock::Advance(-season);   // it was ahead
    settleOnOtherDevice(R"({"season": 1, "rewardIndex": 3, "left": [{"season": 2}]})");
    Win(40);
    Win(40);
    OpenTab();
    EXPECT_EQ(OpenBox(), "") << "paid on the other device";
}

TEST_F(LeagueScreens, AClockThatWasAheadCostsNothing) {
    constexpr int season = 28 * Clock::secondsPerDay;
    ClaimFirstPrize();
    const int gold = Gold();
    Clock::Advance(season);
    OpenTab();
    ASSERT_EQ(OpenBox(), "ResetRankBox");
    CloseBox();
    Clock::Advance(-season);
    OpenTab();
    EXPECT_EQ(OpenBox(), "");
    EXPECT_EQ(PlumDataManager::CachedPoints(), 50);
    Win(40);
    Win(20);
    Clock::Advance(season);
    OpenTab();
    ASSERT_EQ(OpenBox(), "SeasonGiftBox") << "the last climb is lost";
    CloseBox();
    EXPECT_EQ(Gold(), gold + 800);
}

TEST_F(LeagueScreens, ReadingAgainBehindTheBoxPaysOnce) {
    PlumDataManager::SetSettled(INT_MAX, 0);
    const int gold = Gold();
    Win(40);
    Win(10);
    OpenTab();
    ASSERT_EQ(OpenBox(), "SeasonGiftBox");
    OnlineGameLobbyController::Instance()->ButtonEvent_ConnecRoom({});
    OnlineGameLobbyController::Instance()->Back();   // as when a search fails
    world.Run(0.3f);
    CloseBox();
    EXPECT_EQ(OpenBox(), "");
    EXPECT_EQ(Gold(), gold + 500);
}

TEST_F(LeagueScreens, RewardsAndShopAreLeftByTheHeaderOrTheBackKey) {
    PlumDataManager::SetSettled(INT_MAX, 0);
    OpenTab();
    TabPvPMode& tab = *TabPvPMode::Instance();
    const Node& header = *UINavigatorController::Instance()->GetNode()->Child("Header");
    auto page = [&] { return tab.GetNode()->GetInChildren<LeaguePage>(Node::Filter::Active); };
    for (auto [open, button] :
         {std::pair{&TabPvPMode::OnClickReward, "LeaveRewards"}, {&TabPvPMode::OnClickShopPvP, "LeaveDuelShop"}}) {
        for (bool byKey : {false, true}) {
            (tab.*open)();
            world.Run(0.5f);
            ASSERT_TRUE(page() && header.Child(button) && header.Child(button)->IsActive());
            if (byKey) page()->OnBack();
            else world.Tap(header.Child(button));
            world.Run(0.5f);
            EXPECT_FALSE(page());
            EXPECT_FALSE(header.Child(button)->IsActive());
        }
    }
}

// The ladder's top is at the head of the list, and a new player at its foot.
TEST_F(LeagueScreens, RewardsOpenAtTheOwnStep) {
    PlumDataManager::SetSettled(INT_MAX, 0);
    OpenTab();
    TabPvPMode::Instance()->OnClickReward();
    world.Run(0.5f);
    const List& list = *TabPvPMode::Instance()
                            ->GetNode()
                            ->GetInChildren<LeaguePage>(Node::Filter::Active)
                            ->GetNode()
                            ->GetInChildren<List>();
    const Node* own = list.RowAt(list.Count() - 1);
    ASSERT_TRUE(own);
    EXPECT_TRUE(own->Child("Mine")->IsActive());
}

TEST_F(LeagueScreens, DuelShopLeadsToTheMainShopOnceThatIsOpen) {
    PlumDataManager::SetSettled(INT_MAX, 0);
    for (bool isUnlocked : {false, true}) {
        Static::flags.isUnlockAll = isUnlocked;
        OpenTab();
        TabPvPMode::Instance()->OnClickShopPvP();
        world.Run(0.5f);
        world.Tap("GoToShop");
        world.Run(0.5f);
        EXPECT_EQ(ShopCrystalSupplyController::IsOpen(), isUnlocked);
        EXPECT_EQ(UINavigatorController::Instance()->GetNode()->Child("Header/LeaveDuelShop")->IsActive(), !isUnlocked);
    }
}

TEST_F(LeagueScreens, WorldListGrowsAtItsEndAndRecoversFromAFailure) {
    PlumDataManager::SetSettled(INT_MAX, 0);
    Win(5);   // below the twenty computer pilots
    world.Service().SetNetwork(Network::Failing);
    OpenTab();
    TabPvPMode::Instance()->OnClickLB();
    world.Run(0.3f);
    EXPECT_TRUE(Board().GetNode()->Child("Failure")->IsActive());

    EXPECT_TRUE(Board().GetNode()->GetInParents<LeaguePage>()->OnBack());
    world.Service().SetNetwork(Network::Online);
    TabPvPMode::Instance()->OnClickLB();
    world.Run(0.3f);
    EXPECT_EQ(Board().WorldCount(), 20u);
    ASSERT_TRUE(Board().OwnRow());
    EXPECT_EQ(Board().OwnRow()->rank, 21);
    Board().GetNode()->GetInChildren<List>()->ScrollToRow(19);
    world.Run(1);
    EXPECT_EQ(Board().WorldCount(), 21u);
}

TEST_F(LeagueScreens, TheTabWaitsForASlowService) {
    world.Service().SetNetwork(Network::Silent);
    OpenTab();
    auto isWaiting = [] { return Scene::Find<WaitingBox>() && Scene::Find<WaitingBox>()->IsActiveAndEnabled(); };
    EXPECT_TRUE(isWaiting());
    EXPECT_TRUE(world.RunUntil([&] { return !isWaiting(); }, 40));
}

TEST_F(LeagueScreens, Countdown) {
    EXPECT_EQ(PvPRankingPanel::CountdownText(86400), "Days left in the season: 1");
    EXPECT_EQ(PvPRankingPanel::CountdownText(86399), "Season ends in 23:59:59");
    EXPECT_EQ(PvPRankingPanel::CountdownText(-1), "");
}
