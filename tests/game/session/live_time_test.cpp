/*
 * Moves the clock by hand and checks how offers, counted revives, buffs, quests and unlock hints
 * react. Saved times are compared with the clock by checks that run while the world runs, so a
 * test first creates the saved state, then sets or advances the clock, and then calls world.Run
 * before it reads the result.
 */
#include "game/core/event_dispatcher.h"
#include "game/session/check_live_time.h"
#include "game/session/ui_player_infor.h"
#include "harness/world.h"
#include "platform/base/clock.h"

namespace {

TEST(LiveTime, OffersAndRevivesExpire) {
    World world;
    CheckLiveTime::Instance();
    Save().CreateBravePackTime();
    Save().CheckCanOfferBravePack(1);
    int created = Save().GetBravePackTime(false);
    Clock::Set(created + 48 * 3600 - 2);
    world.Run(1.5f);
    EXPECT_EQ(Save().CheckCanOfferBravePack(-1), 1);
    // One second past seven days (7 * 86400 = 604800), far beyond the 48 hours that the offer was
    // still alive for.
    Clock::Set(created + 604801);
    Time::SetScale(0);
    world.Run(2);
    EXPECT_EQ(Save().CheckCanOfferBravePack(-1), 1);   // not checked while paused
    Time::SetScale(1);
    world.Run(1.5f);
    EXPECT_EQ(Save().CheckCanOfferBravePack(-1), 0);
    // The expiry also gave the pack a newer creation time, so its next period does not count from
    // the old one.
    EXPECT_GT(Save().GetBravePackTime(false), created);

    Save().CreateTimeOffersRevive();
    Save().CountRevivePerHour();
    world.Run(61);
    EXPECT_EQ(Save().GetSumRevivePerHour(), 1);
    Clock::Advance(3600);
    // After the hour the count drops to 0, though the first minute of running above left it at 1.
    world.Run(61);
    EXPECT_EQ(Save().GetSumRevivePerHour(), 0);
}

// Bought while the clock was a year ahead. Nothing is paused or restarted.
TEST(LiveTime, CorrectingTheClockStartsPaidPeriodsAnew) {
    World world;
    CheckLiveTime::Instance();
    Save().AddBuffTime("GOLD_BOOST", 3);
    Save().CreateSubscriptionPackPurchaseTime();
    Save().SetTimeWatchAdsQuest();
    Clock::Advance(-365 * Clock::secondsPerDay);
    // The saved starts now lie a year ahead. This run lets the check notice that and move them to
    // the present, so the buff has its 3 hours left and not a year more.
    world.Run(1.5f);
    EXPECT_EQ(Save().GetBuffRemainTime("GOLD_BOOST"), 3 * 3600);
    Clock::Advance(2 * Clock::secondsPerDay);
    EXPECT_EQ(Save().GetBuffRemainTime("GOLD_BOOST"), 0);
    EXPECT_EQ(Save().NumberDayBonusSubscriptionPack(), 2);
    EXPECT_EQ(Save().TimesSinceLastWatchAdsQuest(), 2 * Clock::secondsPerDay);
    Clock::Advance(365 * Clock::secondsPerDay);
    // 367 days have passed since the corrected start, but the bonus stops at 30.
    EXPECT_EQ(Save().NumberDayBonusSubscriptionPack(), 30);
}

TEST(LiveTime, UnlockIsNewUntilHomeShowsIt) {
    World world;
    EXPECT_FALSE(CheckLiveTime::CheckHasNewUnLockProgress());
    Save().SetCurrentLevelUnlock(40);
    EXPECT_TRUE(CheckLiveTime::CheckHasNewUnLockProgress());
    world.LoadScene("HomeScene");
    world.Run(0.2f);
    EXPECT_FALSE(CheckLiveTime::CheckHasNewUnLockProgress());
    EXPECT_TRUE(
        CheckLiveTime::IsShowTutProgression(UNLOCK_PROGRESS::UNLOCK_SHOP));   // the tutorial hint is tracked separately
}

TEST(LiveTime, NotifiesWhenShipCanEvolve) {
    World world;
    CheckLiveTime& live = CheckLiveTime::Instance();
    UIPlayerInfor::Instance()->AddShipPiece(2, 10);
    live.ShowNotiCanEvolve();
    EXPECT_TRUE(live.listIdShipCanEvolve.empty());   // evolving is still locked
    Save().SetCurrentLevelUnlock(40);
    live.ShowNotiCanEvolve();
    EXPECT_EQ(live.listIdShipCanEvolve, std::vector<int>{2});
    EXPECT_TRUE(live.canUnlockOrEvolve);
    live.SetViewedShipCanEvolve();
    live.ShowNotiCanEvolve();
    // A ship that was already viewed does not raise the notice again, although it can still
    // evolve.
    EXPECT_FALSE(live.canUnlockOrEvolve);
}

}   // namespace
