/*
 * Checks the player's saved state and the rules that change it: currency, buffs, ships, drones,
 * level progress, purchases, offers, tutorials and training. The tests act through the keeper and
 * data members that PlayerTest provides, then read the state back through getters or stored keys.
 * Time is driven by hand with Clock, starting from noon, so limits can be checked to the second
 * and the order of the clock steps matters. Sent events are counted by a component that a test
 * attaches first.
 */
#include "game/core/event_dispatcher.h"
#include "game/data/formula.h"
#include "game/data/save/data_player_record.h"
#include "game/data/static.h"
#include "game/services/monetization/ads_manager.h"
#include "harness/player.h"
#include "platform/base/clock.h"
#include "platform/base/log.h"

namespace {

constexpr int day = Clock::secondsPerDay;
constexpr int noon = FreshProfile::noon;

// Counts the events it receives.
class EventCounter : public Component {
public:
    void OnEvent() { ++count; }
    int count = 0;
    PROPERTIES(Component)
};
COMPONENT(EventCounter)

struct KeeperTest : PlayerTest {
    // The counter belongs to its node in the scene, so the reference is good only while that node
    // exists. Call this before the action under test, because earlier events are not counted.
    EventCounter& ListenTo(EventID event) {
        EventCounter& counter = *Node::Create("Audience")->Add<EventCounter>();
        RegisterListener(counter, event, &EventCounter::OnEvent);
        return counter;
    }
};

TEST_F(KeeperTest, CurrencyLimits) {
    // The player starts with 100 gold. A charge above the balance is refused as a whole and takes
    // nothing, which is why the next line can still spend exactly 100.
    EXPECT_FALSE(keeper->AddGold(-101));
    EXPECT_TRUE(keeper->AddGold(-100));
    EXPECT_EQ(keeper->Gold(), 0);
    EXPECT_TRUE(keeper->AddCrystal(INT32_MAX));   // saturates
    EXPECT_EQ(keeper->Crystal(), INT32_MAX);
    // The default of 5 would come back if the balance were not stored under this key.
    EXPECT_EQ(data->GetNodeIntValue("gold", 5), 0);
    keeper->AddBoosterGun(2);
    // Using more boosters than there are leaves 0, not a negative count.
    keeper->ConsumeGunBooster(3);
    EXPECT_EQ(keeper->BoosterGunCount(), 0);
    EXPECT_EQ(keeper->GetNumberItemRemainSupplyShop(ITEM_NAME::SUPPLY_BOX), 1);
    EXPECT_EQ(keeper->GetNumberItemRemainSupplyShop(ITEM_NAME::REDTAIL_PIECES), 1);
}

TEST_F(KeeperTest, BuffsExtendOrRestart) {
    // The duration is in hours, the remaining time in seconds: 0.5 gives 1800.
    keeper->AddBuffTime("GOLD_BOOST", 0.5f);
    EXPECT_EQ(keeper->GetBuffRemainTime("GOLD_BOOST"), 1800);
    Clock::Advance(600);
    // The buff is still running with 1200 seconds left, so the new half hour is added to it: 1200
    // + 1800 = 3000. The share is measured against both halves together, 3600.
    keeper->AddBuffTime("GOLD_BOOST", 0.5f);
    EXPECT_EQ(keeper->GetBuffRemainTime("GOLD_BOOST"), 3000);
    EXPECT_NEAR(keeper->GetBuffRemainPercentage("GOLD_BOOST"), 3000.0f / 3600, 0.001f);
    Clock::Advance(4000);
    EXPECT_EQ(keeper->GetBuffRemainTime("GOLD_BOOST"), 0);
    // The buff ran out 1000 seconds ago, so it starts again from now, while the total goes on
    // growing: 3600 + 3600 = 7200.
    keeper->AddBuffTime("GOLD_BOOST", 1);
    EXPECT_EQ(keeper->GetBuffInfo("GOLD_BOOST")->startTime, Clock::Seconds());
    EXPECT_EQ(keeper->GetBuffInfo("GOLD_BOOST")->totalBuffTime, 7200);
    keeper->ResetBuff("GOLD_BOOST");
    // A reset buff has no total to divide by, so callers must be ready for NaN. NaN is not equal
    // to itself, hence isnan instead of EXPECT_EQ.
    EXPECT_TRUE(std::isnan(keeper->GetBuffRemainPercentage("GOLD_BOOST")));
}

TEST_F(KeeperTest, UpgradeShipsAndDrones) {
    EXPECT_TRUE(keeper->UpgradeShip(0));
    float rarity = data->ships.Find("Ship01")->rarityMod;
    // Power is stored with the ship, so the upgrade has to recalculate it for level 2. Index 0 is
    // the ship with the key Ship01.
    EXPECT_EQ(keeper->GetShipInfo(0)->power, static_cast<int>(Formula::GetShipPower(2, 0, rarity)));
    EXPECT_FALSE(keeper->EvolveShip(3));
    keeper->AddUnlockShip(3, SHIP_NAME::FIZARD);
    // Unlocking the same ship twice must not add a second entry; the count stays at 2.
    keeper->AddUnlockShip(3, SHIP_NAME::FIZARD);
    EXPECT_EQ(keeper->GetShipCount(), 2);
    EXPECT_TRUE(keeper->EvolveShip(3));
    EXPECT_EQ(keeper->GetShipEvolve(3), 1);
    // Evolving does not count as a level: ship 0 is at level 2 and ship 3 at level 1.
    EXPECT_EQ(keeper->GetTotalShipUpgradeLevels(), 3);
    int power = keeper->UnlockDrone(DRONE_NAME::Hornet)->power;
    EXPECT_TRUE(keeper->EvolveDrone(DRONE_NAME::Hornet));
    EXPECT_GT(keeper->GetDroneI(DRONE_NAME::Hornet)->power, power);
}

TEST_F(KeeperTest, SelectsOnlyOwnedDrones) {
    EventCounter& pilotEvents = ListenTo(EventID::SET_INFO_PILOT);
    // The drone is not owned yet, so the slot has to stay empty.
    keeper->SelectDrone1(DRONE_NAME::Hornet);
    EXPECT_EQ(keeper->SelectedDrone(0), DRONE_NAME::Empty);
    keeper->UnlockDrone(DRONE_NAME::Falcon);
    keeper->SelectDrone1(DRONE_NAME::Falcon);
    keeper->SelectDrone1(DRONE_NAME::Falcon);
    EXPECT_EQ(keeper->DroneSelected(0)->droneName, DRONE_NAME::Falcon);
    keeper->SelectDrone1(DRONE_NAME::Empty);
    // Two events fit the two real changes, to Falcon and back to Empty; choosing Falcon a second
    // time changes nothing.
    EXPECT_EQ(pilotEvents.count, 2);
    keeper->SetCurrentSelectedShipId(0);
    EXPECT_EQ(pilotEvents.count, 3);
}

TEST_F(KeeperTest, StarsAccumulate) {
    keeper->PlayLevel(5);
    EXPECT_EQ(keeper->UpdateLevelProgress(5, true, true, true, false, false), 2);
    // Stars are joined over several attempts: the first run earned two, this one earns only the
    // third, and together they make 3. A lost run takes none away.
    EXPECT_EQ(keeper->UpdateLevelProgress(5, true, false, false, true, false), 3);
    EXPECT_EQ(keeper->UpdateLevelProgress(5, false, false, false, false, false), 3);
    // The tally counts the totals after each attempt: 2 was reached once and 3 twice, the lost run
    // included.
    EXPECT_EQ(keeper->GetStarRatingCountByLevel(5, 2, false), 1);
    EXPECT_EQ(keeper->GetStarRatingCountByLevel(5, 3, false), 2);
    EXPECT_EQ(keeper->GetLevelWinTime(5), 2);
    // Only PlayLevel counts as playing, so one play stands beside two wins.
    EXPECT_EQ(keeper->GetLevelPlayedTimes(5), 1);
    // The last argument selects a separate set of stars, which starts from zero; the total then
    // adds both sets, 3 + 1.
    EXPECT_EQ(keeper->UpdateLevelProgress(5, true, true, false, false, true), 1);
    EXPECT_EQ(keeper->TotalStar(), 4);
    EXPECT_EQ(data->GetNodeIntValue("qvd_campaign_star_lv_5", 0), 1);
}

TEST_F(KeeperTest, LevelsUnlockInOrder) {
    keeper->SetCurrentPlayProgress(4);
    keeper->PlayLevel(5);   // played, not won
    // The highest level includes one that was merely started, while the current maximum stops at
    // the last one won. Level 5 is open because 4 is won, and 6 is not.
    EXPECT_EQ(keeper->GetMaxLevel(), 5);
    EXPECT_EQ(keeper->GetLevelMaxCurrent(false), 4);
    EXPECT_TRUE(keeper->IsLevelPlayable(5, false));
    EXPECT_FALSE(keeper->IsLevelPlayable(6, false));
    EXPECT_FALSE(keeper->IsLevelPlayable(2, true));
    keeper->SetCurrentPlayProgress(200);
    // Progress is capped at 129, which is still above the last level that can be played, 104.
    EXPECT_EQ(keeper->GetMaxLevel(), 129);
    EXPECT_TRUE(keeper->IsLevelPlayable(104, false));
    EXPECT_FALSE(keeper->IsLevelPlayable(105, false));   // no such level
    keeper->SetCurrentPlayProgress(1);
    EXPECT_EQ(keeper->TotalStar(), 2);
}

TEST_F(KeeperTest, PurchaseExpiry) {
    keeper->Purchase("pack", 100, 4.99f, 7);
    EXPECT_EQ(keeper->GetInappData("pack")->expireTime, noon + 7 * day);
    Clock::Advance(day);
    // Buying again before the end extends from the old expiry, 7 + 7 = 14 days, and not from
    // today, which would give 8.
    keeper->Purchase("pack", 100, 4.99f, 7);
    EXPECT_EQ(keeper->GetInappData("pack")->expireTime, noon + 14 * day);
    EXPECT_FALSE(keeper->CheckExpiredPack("pack"));
    // The clock is now exactly at the expiry time, and that already counts as expired.
    Clock::Advance(13 * day);
    EXPECT_TRUE(keeper->CheckExpiredPack("pack"));
    // A duration of -1 means no expiry, while 0 is over at once.
    keeper->Purchase("forever", 0, 1, -1);
    keeper->Purchase("crystals", 50, 1, 0);
    EXPECT_FALSE(keeper->CheckExpiredPack("forever"));
    EXPECT_TRUE(keeper->CheckExpiredPack("crystals"));
    // Each purchase counts: 4.99 + 4.99 + 1 + 1 = 11.98 paid, and 100 + 100 + 0 + 50 = 250 in
    // value.
    EXPECT_FLOAT_EQ(keeper->GetTotalPayment(), 11.98f);
    EXPECT_FLOAT_EQ(keeper->GetTotalValue(), 250);
}

TEST_F(KeeperTest, SubscriptionDailyBonus) {
    EXPECT_TRUE(keeper->IsActiveSubscription());   // "active" means on offer
    EXPECT_EQ(keeper->NumberDayBonusSubscriptionPack(), 0);
    keeper->CreateSubscriptionPackPurchaseTime();
    EXPECT_FALSE(keeper->IsActiveSubscription());
    Clock::Advance(3 * day + 3600);
    EXPECT_EQ(keeper->NumberDayBonusSubscriptionPack(), 3);
    keeper->SetDayBonusSubscriptionPackWhenReceved();
    EXPECT_EQ(keeper->NumberDayBonusSubscriptionPack(), 0);
    // This is 23 hours after the claim but exactly four days after the purchase. Days are counted
    // from the purchase, so a late claim does not delay the next bonus.
    Clock::Advance(day - 3600);
    EXPECT_EQ(keeper->NumberDayBonusSubscriptionPack(), 1);

    // Day 31 is past the end of the first pack, so buying starts a new count.
    Clock::Advance(27 * day);
    keeper->CreateSubscriptionPackPurchaseTime();
    Clock::Advance(31 * day);
    // A pack pays for at most 30 days, even though 31 have passed. Once these are claimed, further
    // days add nothing.
    EXPECT_EQ(keeper->NumberDayBonusSubscriptionPack(), 30);
    keeper->SetDayBonusSubscriptionPackWhenReceved();
    Clock::Advance(5 * day);
    EXPECT_EQ(keeper->NumberDayBonusSubscriptionPack(), 0);
}

TEST_F(KeeperTest, OfferGettersAndSetters) {
    // One method both reads and starts the time: false only reads, true stores the current time
    // and returns it. The next method follows the same pattern, with -1 for reading.
    EXPECT_EQ(keeper->GetStarterPackTime(false), 0);
    EXPECT_EQ(keeper->GetStarterPackTime(true), noon);
    EXPECT_EQ(keeper->CheckCanOfferBravePack(-1), 0);
    EXPECT_EQ(keeper->CheckCanOfferBravePack(2), 2);
    EXPECT_EQ(keeper->CheckCanOfferBravePack(-1), 2);
    EXPECT_TRUE(keeper->SetGetStaterPack1stWinLevel(1));
    EXPECT_TRUE(keeper->SetGetStaterPack1stWinLevel(7));
}

TEST_F(KeeperTest, RefreshTimers) {
    keeper->CreateNewDailyQuestTime();
    keeper->CreateNewSupplyShopTime(false);
    // Each timer must be passed, not just reached, so the refresh comes one second after the
    // limit: midnight for quests, two hours for the ads and four hours for the shop.
    Clock::Set(Clock::Midnight() + day);
    EXPECT_FALSE(keeper->IsRefreshDailyQuest());
    Clock::Advance(1);
    EXPECT_TRUE(keeper->IsRefreshDailyQuest());
    // The clock goes back to the first day here, because the shop times were stored at noon.
    Clock::Set(noon + 7200);
    EXPECT_FALSE(keeper->IsRefreshAdsSupplyShop());
    Clock::Advance(1);
    EXPECT_TRUE(keeper->IsRefreshAdsSupplyShop());
    Clock::Set(noon + 14400);
    EXPECT_FALSE(keeper->IsRefreshSupplyShop());
    Clock::Advance(1);
    EXPECT_TRUE(keeper->IsRefreshSupplyShop());

    keeper->CheckButtonResetSupplyShop();
    // The argument is added to the count, so 1 records a reset and 0 only reads. The second check
    // on the same day must keep it.
    EXPECT_EQ(keeper->GetMaxResetSupplyShop(1), 1);
    keeper->CheckButtonResetSupplyShop();
    EXPECT_EQ(keeper->GetMaxResetSupplyShop(0), 1);
    // Comparing the day of the month alone would see no change here and keep the old count.
    Clock::Advance(30 * day);   // the same day of the next month
    keeper->CheckButtonResetSupplyShop();
    EXPECT_EQ(keeper->GetMaxResetSupplyShop(0), 0);
}

TEST_F(KeeperTest, TutorialQueue) {
    using enum TutorialData;
    EventCounter& tutorialEvents = ListenTo(EventID::UPDATE_STATE_TUTORIAL);
    keeper->ChangeEnableTutorial(true);
    for (TutorialData next : {UpgradeShip, EvolveShip, Gacha}) keeper->ChangeTutorialQueue(next, true);
    keeper->SetTutorialStep(3);
    // Booster was never queued, so finishing it must change nothing and send nothing.
    keeper->AddTutorialSuccess(Booster);
    EXPECT_EQ(tutorialEvents.count, 0);
    keeper->AddTutorialSuccess(UpgradeShip);
    // The finished tutorial leaves the queue, the way back to the campaign goes in front, and the
    // step returns to 0. The rest stand with the latest addition first.
    EXPECT_EQ(keeper->GetTutorialQueue(), (std::vector{BackToCampaign, Gacha, EvolveShip}));
    EXPECT_EQ(keeper->GetTutorialStep(), 0);
    keeper->AddTutorialSuccess(EvolveShip);
    EXPECT_EQ(keeper->GetTutorialQueue(), (std::vector{BackToCampaign, Gacha}));
    EXPECT_EQ(tutorialEvents.count, 1);
}

TEST_F(KeeperTest, CountersAndClaims) {
    // With a limit of 2 the third call reports full and starts the count again, so the fourth is
    // false.
    for (bool full : {false, false, true, false}) EXPECT_EQ(keeper->CountMap4Focus(BOX_TYPE::REDTAIL_BOX, 2), full);
    keeper->AddGiftCodeReceved("A1");
    keeper->AddGiftCodeReceved("B2");
    // Each code ends with a comma, which has to go along with the code when it is removed.
    EXPECT_EQ(keeper->GetListGiftCodeReceved(), "A1,B2,");
    keeper->RemoveGiftCodeReceved("A1");
    EXPECT_EQ(keeper->GetListGiftCodeReceved(), "B2,");
    for (int gift = 0; gift < 14; ++gift) keeper->SaveCountReceiveDailiGift();
    EXPECT_EQ(keeper->GetCurDayDailyGift(), 14);
    // The cycle has 14 gifts; the fifteenth call wraps the count to 0.
    keeper->SaveCountReceiveDailiGift();
    EXPECT_EQ(keeper->GetCurDayDailyGift(), 0);
    // The result tells whether the box had been used before, so the first use gives false.
    EXPECT_FALSE(keeper->UseLootBox(7));
    EXPECT_TRUE(keeper->UseLootBox(7));
    keeper->SaveHighestEndlessPassedWave(15);
    keeper->SaveHighestEndlessPassedWave(12);
    EXPECT_EQ(keeper->GetHighestEndlessPassedWave(), 15);

    EXPECT_EQ(keeper->NumEndlessRewardReceived(), 0);
    // Saving 3 marks rewards 1 to 3 as received, and saving 2 later must not take the third one
    // back.
    keeper->SaveEndlessRewardTimeReceived(3);
    keeper->SaveEndlessRewardTimeReceived(2);
    EXPECT_EQ(keeper->EndlessRewardReceived(), (std::vector{1, 2, 3, 0, 0, 0}));
    EXPECT_EQ(keeper->NumEndlessRewardReceived(), 3);
    // Exactly midnight is enough for this reset, unlike the daily quest timer.
    Clock::Set(Clock::Midnight() + day);
    EXPECT_EQ(keeper->NumEndlessRewardReceived(), 0);
}

TEST_F(KeeperTest, TrainingCostsCards) {
    // The argument is the price: 12 cards pay twice for 5, and the 2 left are too few for a third
    // time. The cheaper step then brings the shield to level 3.
    keeper->EarnTrainingCard(12);
    EXPECT_TRUE(keeper->ShieldLevelUp(5));
    EXPECT_TRUE(keeper->ShieldLevelUp(5));
    EXPECT_FALSE(keeper->ShieldLevelUp(5));
    EXPECT_EQ(keeper->GetShieldLevel(), 2);
    EXPECT_EQ(keeper->TrainingCardAmount(), 2);
    EXPECT_TRUE(keeper->ShieldLevelUp(1));
    EXPECT_FALSE(keeper->ShieldLevelUp(1));   // already at max level
    EXPECT_EQ(keeper->TrainingCardAmount(), 1);
    EXPECT_EQ(keeper->GetGunUpgradeLevel(), 0);
}

TEST_F(KeeperTest, FailScoreHalvesHourly) {
    EXPECT_EQ(keeper->UpdateFailScore(8, 100, false), 100);
    EXPECT_EQ(keeper->GetLevelFailScore(8, true), 0);
    // Only full hours count. One minute short of three hours gives two halvings, 100 to 50 to 25;
    // the missing minute adds the third, and 12.5 is cut to 12.
    Clock::Advance(3 * 3600 - 60);
    EXPECT_EQ(keeper->GetLevelFailScore(8, false), 25);
    Clock::Advance(60);
    EXPECT_EQ(keeper->GetLevelFailScore(8, false), 12);
    // This makes 2400 more halvings, and the score must end at 0 instead of overflowing.
    Clock::Advance(100 * day);
    EXPECT_EQ(keeper->GetLevelFailScore(8, false), 0);
    keeper->UpdateFailScore(8, 7, false);
    keeper->DeleteLevelFailScore(8, false);
    EXPECT_EQ(keeper->GetLevelFailScore(8, false), 0);
}

TEST_F(KeeperTest, NickName) {
    EXPECT_EQ(Static::GetNickName(), "Unnamed Pilot");
    // The saved preference replaces the default name, and a name set through the keeper goes
    // before both. The ë checks that text beyond ASCII comes back intact.
    Preferences::Set("fbname", "Ace");
    EXPECT_EQ(Static::GetNickName(), "Ace");
    keeper->SetPlayerFbName("Zoë");
    EXPECT_EQ(Static::GetNickName(), "Zoë");
}

TEST_F(KeeperTest, PlayerRecordCountsQuestsAndTimesTheGift) {
    // Without a record the count reads -1, so the first save stores 0 and three saves store 2. The
    // keeper's own count gives the actual number, 3.
    for (int count : {-1, 0, 1}) {
        EXPECT_EQ(DataPlayerRecord::GetCountFinishQuest("daily", "kills"), count);
        DataPlayerRecord::SaveCountFinishQuest("daily", "kills");
    }
    EXPECT_EQ(GameData::Instance()->GetNodeIntValue("qvd_time_done_quest_kills_in_daily", -1), 2);
    EXPECT_EQ(keeper->GetFinishQuestCount("daily", "kills"), 3);

    // A gift that was never received counts as due.
    EXPECT_TRUE(DataPlayerRecord::CheckExpireDailyGift());
    DataPlayerRecord::SetTimeReceivedDailyGift();
    // The wait is a full 24 hours from the last gift. This moment is already past midnight, and
    // the gift is still not due until one second later.
    Clock::Advance(day - 1);
    EXPECT_FALSE(DataPlayerRecord::CheckExpireDailyGift());
    Clock::Advance(1);
    EXPECT_TRUE(DataPlayerRecord::CheckExpireDailyGift());
}

}   // namespace
