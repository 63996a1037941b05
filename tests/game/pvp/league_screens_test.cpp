#include <gtest/gtest.h>

#include "game/app/managers.h"
#include "game/data/game_data.h"
#include "game/screens/duel/league/pvp_ranking_panel.h"
#include "game/screens/duel/tab_pvp_mode.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/services/online/online_service.h"
#include "game/ui/base_box.h"
#include "harness/test_service.h"
#include "harness/world.h"
#include "platform/base/clock.h"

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
    static int Gold() { return GameData::Instance()->dataKeeper()->Gold(); }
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

TEST_F(LeagueScreens, Countdown) {
    EXPECT_EQ(PvPRankingPanel::CountdownText(86400), "Days left in the season: 1");
    EXPECT_EQ(PvPRankingPanel::CountdownText(86399), "Season ends in 23:59:59");
    EXPECT_EQ(PvPRankingPanel::CountdownText(-1), "");
}
