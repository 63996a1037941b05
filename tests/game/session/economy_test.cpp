/*
 * Drives the player component through purchases, upgrades, rewards and payments, and compares the
 * results with the save behind it. The fixture creates a new component after each restart, so
 * values that are checked then must have been stored. A recorder in the scene notes which refresh
 * events a change sends. Most amounts build on a new player's 100 gold and 8 crystals, so the
 * order of the steps within a test matters.
 */
#include "game/core/event_dispatcher.h"
#include "game/data/config/ui_config.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/session/ui_player_infor.h"
#include "harness/player.h"
#include "platform/base/clock.h"

namespace {

// Records UI refresh events.
class RefreshRecorder : public Component {
public:
    void OnCreate() override {
        RegisterListener(*this, EventID::UpdateGoldAndRuby, &RefreshRecorder::Wallet);
        RegisterListener(*this, EventID::UpdateUI, &RefreshRecorder::Items);
        RegisterListener(*this, EventID::UPDATE_BUFF, &RefreshRecorder::Buffs);
    }
    void Wallet() { events += "wallet "; }
    void Items() { events += "items "; }
    void Buffs() { events += "buffs "; }
    // Empties the record as it is read, so that a check sees just the events since the previous
    // one.
    std::string TakeEvents() { return std::exchange(events, ""); }

private:
    std::string events;
    PROPERTIES(Component)
};

// Throws if the property was not set, so a missing one can't pass for an empty one.
std::string Property(const std::string& name) { return AnalyticsManager::DeviceSink()->UserProperties().at(name); }

struct EconomyTest : PlayerTest {
    void SetUp() override {
        PlayerTest::SetUp();
        CreatePlayer();
    }
    void CreatePlayer() {
        // Also needed after a restart, when `player` would still point to the component of the
        // scene before.
        player = Node::Create("Player")->Add<UIPlayerInfor>();
        player->Init();
    }
    void SaveAndRestart() {
        // Announces the end of the game before the restart, so that listeners can store their
        // state as in a normal exit.
        Scene::NotifyQuit();
        Restart();
        CreatePlayer();
    }

    UIPlayerInfor* player = nullptr;
};

TEST_F(EconomyTest, AddRewardHandlesEveryItem) {
    auto* screens = Node::Create("Screens")->Add<RefreshRecorder>();
    // Items stored outside the inventory, with a new player's amounts.
    std::map<ITEM_NAME, int> counted{{ITEM_NAME::GOLD_SMALL_AMOUNT, 100}, {ITEM_NAME::CRYSTAL_SMALL_AMOUNT, 8},
                                     {ITEM_NAME::DAMAGE_BOOST, 0},        {ITEM_NAME::SHIELD_BOOST, 0},
                                     {ITEM_NAME::OVERLOAD_BOOST, 0},      {ITEM_NAME::TRAINING_CARD, 0},
                                     {ITEM_NAME::FREE_REVIVE, 0},         {ITEM_NAME::SUPPLY_BOX, 1}};
    std::set buffs{ITEM_NAME::GOLD_BOOST, ITEM_NAME::HERO_VANTOR, ITEM_NAME::BRAVE_PILOT};
    // The end value NONE_ITEM is included, so even that must be counted and must send its event.
    for (int number = 0; number <= static_cast<int>(ITEM_NAME::NONE_ITEM); ++number) {
        auto item = static_cast<ITEM_NAME>(number);
        if (item == ITEM_NAME::CRYSTAL_MEDIUM_AMOUNT) continue;   // tested below
        std::string name(EnumName(item));
        bool wallet = item == ITEM_NAME::GOLD_SMALL_AMOUNT || item == ITEM_NAME::CRYSTAL_SMALL_AMOUNT;
        // Items outside the inventory would not give their real amount there, so their starting
        // values come from the table above.
        int before = counted.contains(item) ? counted[item] : keeper->GetItemQuantity(name);
        player->AddReward(item, 3);
        if (buffs.contains(item)) {
            // For these items the amount is in hours: 3 gives 10,800 seconds.
            EXPECT_EQ(keeper->GetBuffRemainTime(name), 3 * 3600) << name;
            EXPECT_EQ(screens->TakeEvents(), "buffs ") << name;
        } else {
            EXPECT_EQ(keeper->GetNumberItemRemainSupplyShop(item), before + 3) << name;
            EXPECT_EQ(screens->TakeEvents(), wallet ? "wallet " : counted.contains(item) ? "" : "items ") << name;
        }
    }
    // The loop has added 3 small crystals to the first 8, so this takes exactly the 11 that are
    // there.
    player->AddReward(ITEM_NAME::CRYSTAL_MEDIUM_AMOUNT, -11);   // this is how the supply shop charges
    EXPECT_EQ(keeper->Crystal(), 0);
}

TEST_F(EconomyTest, GoldIsIntegerAndNeverNegative) {
    player->AddGold(-10.7);
    // The fraction is dropped: 100 gold less 10.7 leaves 90, not 89.
    EXPECT_EQ(keeper->Gold(), 90);
    player->AddGold(-91);
    // A charge that is too high is refused as a whole and not cut down to what is there.
    EXPECT_EQ(keeper->Gold(), 90);
    player->AddGold(20'000'001, false);   // not representable as a float
    // Above 16,777,216 a float can't hold every integer, so a detour through one would change the
    // last digit.
    EXPECT_EQ(keeper->Gold(), 20'000'091);
}

TEST_F(EconomyTest, UpgradeAndEvolveShip) {
    EXPECT_FALSE(player->UpgradeShip(0));         // 1000 gold
    EXPECT_FALSE(player->UpgradeShip(3, true));   // not owned
    player->AddGold(2000);
    EXPECT_TRUE(player->CheckCanUpgrade(0));
    EXPECT_TRUE(player->UpgradeShip(0));
    // 100 + 2000 gold less the price of 1000.
    EXPECT_EQ(keeper->Gold(), 1100);
    EXPECT_EQ(player->GetShipLevel(1), 2);
    EXPECT_EQ(player->GetGoldForLevelUp(0), 1300);
    EXPECT_EQ(keeper->GetShipInfo(0)->power, player->GetPowerAfterUpLevelShip(0, 2, 0));
    while (keeper->GetShipLevel(0) < 15) ASSERT_TRUE(player->UpgradeShip(0, true));
    // The levels up to 15 were gained with `true` as the second argument, which charges no gold.
    EXPECT_EQ(keeper->Gold(), 1100);
    EXPECT_FALSE(player->CanUpgradeShip(0));   // until it evolves

    EXPECT_FALSE(player->EvolveShip(0));   // 3 pieces of 20
    player->AddShipPiece(0, 150);
    // The 3 pieces and the 150 added make 153. The three steps cost 20, 50 and 80 pieces, which
    // leaves 133, 83 and 3.
    for (int remaining : {133, 83, 3}) {
        EXPECT_TRUE(player->EvolveShip(0));
        EXPECT_EQ(player->GetShipPieceQuantity(0), remaining);
    }
    // Makes 103 pieces, more than the dearest step has cost, so the refusal can't be due to a lack
    // of them.
    player->AddShipPiece(0, 100);
    EXPECT_FALSE(player->EvolveShip(0));   // already fully evolved
    EXPECT_TRUE(player->CanUpgradeShip(0));
    while (keeper->GetShipLevel(0) < 60) ASSERT_TRUE(player->UpgradeShip(0, true));
    EXPECT_FALSE(player->UpgradeShip(0, true));
}

TEST_F(EconomyTest, UnlockShipOnce) {
    EXPECT_FALSE(player->UnlockShip(1));
    player->AddReward(ITEM_NAME::SPITFIRE_PIECES, 20);   // 22 including the starting pieces
    EXPECT_TRUE(player->UnlockShip(1));
    EXPECT_FALSE(player->UnlockShip(1));
    player->DOUnlockShip(1);
    // Unlocking has cost 10 of the 22 pieces, once. The two further attempts, even the one through
    // DOUnlockShip, must not take more.
    EXPECT_EQ(player->GetShipPieceQuantity(1), 12);
    EXPECT_EQ(keeper->GetShipCount(), 2);
    EXPECT_EQ(keeper->GetShipInfo(1)->shipName, SHIP_NAME::SPITFIRE);
    EXPECT_EQ(player->GetSpBgItemPieceShipFromItem(ITEM_NAME::SPITFIRE_PIECES),
              UIConfig::Instance().GetUpgradeConfig().GetSpriteBackForEvole(0));
    EXPECT_EQ(player->GetSpBgItemPieceShipFromItem(ITEM_NAME::FALCON_PART),
              UIConfig::Instance().GetItemConfig().GetSpriteBgItem(ITEM_NAME::FALCON_PART));
}

TEST_F(EconomyTest, UnknownShipIsRefused) {
    // A large stock under a real ship's name would show if the unknown number 40 were mistaken for
    // that ship: the unlock would succeed or the stock would change.
    keeper->SetItemQuantity("VALIANT_PIECES", 500);
    EXPECT_EQ(player->GetShipPieceQuantity(40), 0);
    EXPECT_FALSE(player->UnlockShip(40));
    EXPECT_FALSE(player->DOUnlockShip(40));
    player->AddShipPiece(40, 7);
    EXPECT_EQ(keeper->GetItemQuantity("VALIANT_PIECES"), 500);
    EXPECT_EQ(keeper->GetShipCount(), 1);
}

TEST_F(EconomyTest, RecordsPayments) {
    player->AddTotalPayment("crystal_medium_dailybonus_10");
    EXPECT_EQ(keeper->Crystal(), 8);   // the caller grants the crystals
    EXPECT_EQ(keeper->GetProductValues("crystal_medium_dailybonus_10"), 62);
    player->AddTotalPayment("no such product");
    // The unknown product adds nothing to the total.
    EXPECT_FLOAT_EQ(keeper->GetTotalPayment(), 9.99f);
    SaveAndRestart();
    // The total has to survive the restart, since the type depends on what was paid before. One
    // more payment then moves the player from one type to the next.
    EXPECT_EQ(Property("payType"), "dolphin");
    player->AddTotalPayment("crystal_small_1");
    SaveAndRestart();
    EXPECT_EQ(Property("payType"), "whale");
}

TEST_F(EconomyTest, CountsSessionsAndDays) {
    EXPECT_EQ(Property("daysPlayed"), "1");
    EXPECT_EQ(Property("payType"), "free");
    EXPECT_EQ(Property("retentType"), "0");
    // An hour later it is still the same day, so the session counts but the day doesn't.
    Clock::Advance(3600);
    SaveAndRestart();
    EXPECT_EQ(Property("daysPlayed"), "1");
    EXPECT_EQ(keeper->GetSessionCount(), 2);
    EXPECT_EQ(Preferences::Get("retent_d1", 0), 0);
    // The next calendar day raises both the days played and the days since the first start. The
    // record for day 1, absent until now, is written at this start.
    Clock::Advance(Clock::secondsPerDay);
    SaveAndRestart();
    EXPECT_EQ(Property("daysPlayed"), "2");
    EXPECT_EQ(Property("retentType"), "1");
    EXPECT_EQ(Preferences::Get("retent_d1", 0), 1);
    Clock::Advance(Clock::secondsPerDay);
    SaveAndRestart();
    EXPECT_FALSE(Preferences::Has("retent_d2"));
}

TEST_F(EconomyTest, BoostersAreListedOnce) {
    player->SetActiveBoost(BOOSTER_TYPE::GUN, true);
    player->SetActiveBoost(BOOSTER_TYPE::SHIELD, true);
    player->SetActiveBoost(BOOSTER_TYPE::GUN, true);
    // The second activation of GUN neither adds an entry nor moves the first, so the list keeps
    // the order of first use.
    EXPECT_EQ(player->listBoosterUsed, (std::vector{BOOSTER_TYPE::GUN, BOOSTER_TYPE::SHIELD}));
    player->SetActiveBoost(BOOSTER_TYPE::GUN, false);
    EXPECT_FALSE(player->isGunBoostActived);
    EXPECT_TRUE(player->isShieldBoostActived);
    EXPECT_EQ(player->listBoosterUsed, std::vector{BOOSTER_TYPE::SHIELD});
}

TEST_F(EconomyTest, LegacySkillUpgradesPersist) {
    // Has no effect, as the later amounts show: the first paid upgrade leads to level 2, and it
    // takes 10,000 of 10,100 gold.
    player->DoUpLevelSkill(2);   // not owned
    player->UnlockSkill(2);
    player->AddGold(10'000);
    player->DoUpLevelSkill(2);
    player->DoUpLevelSkill(2);   // 100 gold are left
    EXPECT_EQ(keeper->Gold(), 100);
    EXPECT_EQ(data->GetNodeIntValue("skill_OVERLOAD_level", 0), 2);
    SaveAndRestart();
    player->AddGold(10'000);
    player->DoUpLevelSkill(2);
    // The upgrade continues from the stored level 2. If the level or the ownership were lost in
    // the restart, this would not reach 3.
    EXPECT_EQ(data->GetNodeIntValue("skill_OVERLOAD_level", 0), 3);
}

}   // namespace
