/*
 * Tests the rules of loot boxes, supplies, gifts, licences and offers by calling them directly,
 * without their screens. Most tests follow one path: give the player gold or crystals, buy or
 * claim, call Kill so that only saved data remains, and compare again. The supplies have their own
 * file while gold and crystals are in the preferences, so two tests restore or block one of these
 * files and check that goods and payment still agree. SupplyKeeper has to load its content again
 * after a Kill.
 */
#include <filesystem>

#include "game/data/config/ui_config.h"
#include "game/data/formula.h"
#include "game/data/save/supply_keeper.h"
#include "game/screens/hangar/craft.h"
#include "game/screens/shop/legacy/gacha_controller.h"
#include "game/session/quests/quest_keeper.h"
#include "game/session/shop/daily_gift.h"
#include "game/session/shop/loot_boxes.h"
#include "game/session/shop/offers.h"
#include "game/session/shop/supply_shop.h"
#include "game/session/shop/trading_license.h"
#include "harness/shopper.h"
#include "platform/base/clock.h"
#include "platform/io/files.h"

namespace {

using ShopRules = ShopperTest;
using Pack = ItemCrystalsPacksData;
using enum ITEM_NAME;

constexpr int hour = 3600, day = 24 * hour;

// Sets the same chance for both kinds of box, so the reward weighs the same in either.
UIReward Weighted(ITEM_NAME item, float percent) {
    UIReward reward(item, 2);
    reward.pClassicBox = reward.pRareBox = percent;
    return reward;
}

// Loot boxes

TEST_F(ShopRules, DrawsMatchTheOddsShown) {
    constexpr int draws = 60'000;
    for (int index = 0; index < LootBoxes::typeCount; ++index) {
        LootTable table = LootBoxes::TableOf(BOX_TYPE{index});
        // The key includes the amount, since the same item can be listed with several amounts,
        // each with its own chance.
        std::map<std::pair<ITEM_NAME, float>, int> counts;
        for (const UIReward& reward : table.Draw(draws)) ++counts[{reward.itemReward, reward.sumReward}];
        float total = 0;
        for (const LootTable::Entry& entry : table.Entries()) {
            double expected = draws * table.Percent(entry) / 100.0;
            // Allows about 4.5 standard deviations, so chance alone hardly ever fails the test. A
            // chance of 1 percent gives 600 expected draws and a tolerance of about 110. The extra
            // parentheses keep the comma inside the braces from splitting the macro's arguments.
            EXPECT_NEAR((counts[{entry.reward.itemReward, entry.reward.sumReward}]), expected,
                        4.5 * std::sqrt(expected));
            total += table.Percent(entry);
        }
        EXPECT_NEAR(total, 100, 0.01f);
    }
    LootTable proximo = LootBoxes::TableOf(BOX_TYPE::PROXIMO_BOX);
    EXPECT_EQ(proximo.Entries().back().reward.itemReward, PROXIMO_PIECES);
    // The weights of this box add up to 118 and not 100, so the last entry's 18 means a chance of
    // about 15.25 percent. The percentages shown must be scaled in the same way.
    EXPECT_NEAR(proximo.Percent(proximo.Entries().back()), 100 * 18 / 118.0f, 0.01f);
}

TEST_F(ShopRules, TicketsRoundAsDesignedAndTheFocusPieceIsPlacedIfItCannotBeDrawn) {
    InventoryLootBox config{.percentFocusRare = 0.009f};
    config.listCommondReward = {Weighted(SHIELD_BOOST, 0.125f), Weighted(FREE_REVIVE, 0)};
    LootTable table(config, BOX_TYPE::VALIANT_BOX);
    ASSERT_EQ(table.Entries().size(), 1u);
    // At 100 tickets per percent, 0.125 percent is 12.5 tickets and rounds up to 13. The reward
    // with chance 0 gets no entry, and neither does the focus piece with its tiny chance.
    EXPECT_EQ(table.Entries()[0].tickets, 13);
    EXPECT_FALSE(table.HoldsFocus(table.Draw(3)));
    // With true as the second argument the draw has to place the focus piece itself, as no ticket
    // stands for it here.
    EXPECT_TRUE(table.HoldsFocus(table.Draw(3, true)));
}

TEST_F(ShopRules, PityEndsEveryDrought) {
    constexpr BOX_TYPE box = BOX_TYPE::CRYO_BOX;
    LootTable table = LootBoxes::TableOf(box);
    SetCrystals(1'000'000);
    int drought = 0, longest = 0;
    for (int opening = 0; opening < 1000; ++opening) {
        drought = table.HoldsFocus(LootBoxes::Open(box, 1)) ? 0 : drought + 1;
        longest = std::max(longest, drought);
    }
    // Four openings in a row may lack the focus piece, the fifth holds it. Testing for exactly 4
    // also shows that the limit was reached in the 1000 openings and not just avoided by luck.
    EXPECT_EQ(longest, 4);
    for (int opening = 0; opening < 200; ++opening) ASSERT_TRUE(table.HoldsFocus(LootBoxes::Open(box, 5)));

    // Counts three openings without the piece by hand. Opening five boxes then passes the limit of
    // five and must reset the count; if the 3 were kept, the 4 counted below would reach the limit
    // again.
    ASSERT_FALSE(Save().CountMap4Focus(box, 3));
    LootBoxes::Open(box, 5);
    EXPECT_FALSE(Save().CountMap4Focus(box, 4));   // the piece ended the drought
}

TEST_F(ShopRules, BoxesCostCrystalsUnlessFreeBoxesCoverThem) {
    using enum BOX_TYPE;
    struct Case {
        BOX_TYPE box;
        int count, crystals, freeBoxes;
        bool opens;
        int crystalsLeft, boxesLeft;
    };
    // One box costs 5 crystals and five cost 22. Free boxes pay only if they cover the whole
    // order: 4 of them do not lower the price of five, while 6 leave 1 over. They do not pay for a
    // FIZARD_BOX at all.
    for (Case row : {Case{CLASSIC_BOX, 1, 4, 0, false, 4, 0},
                     {CLASSIC_BOX, 1, 5, 0, true, 0, 0},
                     {CLASSIC_BOX, 5, 21, 4, false, 21, 4},
                     {CLASSIC_BOX, 5, 22, 4, true, 0, 4},
                     {CLASSIC_BOX, 5, 0, 6, true, 0, 1},
                     {CLASSIC_BOX, 1, 9, 1, true, 9, 0},
                     {FIZARD_BOX, 1, 5, 9, true, 0, 9}}) {
        SetCrystals(row.crystals);
        // Adds the difference, which may be negative, to reach the row's exact number whatever the
        // last row left.
        Save().AddFreeSupplyBox(row.freeBoxes - Save().GetNumberSupplyBox());
        std::vector<UIReward> rewards = LootBoxes::Open(row.box, row.count);
        EXPECT_EQ(rewards.size(), row.opens ? row.count * 3u : 0u);
        for (const UIReward& reward : rewards)
            row.crystalsLeft += reward.itemReward == CRYSTAL_SMALL_AMOUNT ? static_cast<int>(reward.sumReward) : 0;
        // A box can itself contain crystals. The loop above has added them to the expected rest,
        // since they go straight into the purse.
        EXPECT_EQ(Save().Crystal(), row.crystalsLeft);
        EXPECT_EQ(Save().GetNumberSupplyBox(), row.boxesLeft);
    }
}

TEST_F(ShopRules, AnEmptyLootTableCostsNothing) {
    const_cast<LootBoxConfig&>(UIConfig::Instance().GetLootBoxConfig()).asset = {};   // each World loads it anew
    SetCrystals(5);
    EXPECT_TRUE(LootBoxes::Open(BOX_TYPE::CLASSIC_BOX, 1).empty());
    EXPECT_EQ(Save().Crystal(), 5);
    // Moves the calendar to its fourth gift, which must still be given although the loot table is
    // empty.
    for (int claimed = 0; claimed < 3; ++claimed) Save().SaveCountReceiveDailiGift();
    EXPECT_EQ(DailyGift::Claim()->itemReward, VALIANT_PIECES);
}

TEST_F(ShopRules, VideoBoxReturnsAfterEightHours) {
    LootBoxes::ClaimForVideo();
    // The second claim comes too early and adds no box, so the count below is 1.
    LootBoxes::ClaimForVideo();
    ASSERT_EQ(Save().GetNumberSupplyBox(), 1);
    LootBoxes::Open(BOX_TYPE::CLASSIC_BOX, 1);
    world.Run(0.1f);
    Kill();
    Clock::Advance(-hour);
    // With the clock an hour before the claim there is neither an offer nor a remaining time.
    EXPECT_FALSE(LootBoxes::IsVideoOffered() || LootBoxes::TimeUntilVideo());
    // One hour back and 9 hours less a second forward make 8 hours less a second since the claim.
    Clock::Advance(9 * hour - 1);
    EXPECT_EQ(LootBoxes::TimeUntilVideo(), 1);
    Clock::Advance(1);
    EXPECT_TRUE(LootBoxes::IsVideoOffered());
}

TEST(OldLootBox, RollsRarities) {
    using enum ITEM_TYPE;
    // The limits are 60 and 90: 59 is still COMMON, 60 to 89 are RARE, and 90 begins EPIC.
    for (auto [roll, rarity] : {std::pair{59, COMMON}, {60, RARE}, {89, RARE}, {90, EPIC}})
        EXPECT_EQ(LootBox::RarityOfRoll(roll), rarity);
}

// The supply shop

TEST_F(ShopRules, ASlotSellsOnceAndOnlyWhatWasShown) {
    SupplyKeeper::Instance().LoadContent();
    SupplyShop::Slot& slot = SupplyKeeper::Instance().mListItemSupplyProperties[0];
    slot = {.itemName = GOLD_BOOST,
            .Cost = 1000,
            .CostDiscount = 333,
            .timeBuff = 2,
            .sumItem = 7,
            .itemSupplyType = ItemSupplyType::Buff};
    // A copy of what the player saw. Buy compares it with the slot and refuses if they differ, as
    // for slot 1 below; slot 9 does not exist.
    const SupplyShop::Slot shown = slot;
    // The price is 1000 - 333 = 667, so 666 gold are one too few. With 1000 more the purse holds
    // 1666, which leaves 999 after the purchase.
    Save().AddGold(666 - Save().Gold());
    EXPECT_FALSE(SupplyShop::Buy(0, shown));
    Save().AddGold(1000);
    EXPECT_FALSE(SupplyShop::Buy(1, shown));
    EXPECT_FALSE(SupplyShop::Buy(9, shown));
    EXPECT_FALSE(SupplyShop::ClaimForVideo(0, shown));
    EXPECT_FALSE(SupplyShop::Buy(5, SupplyShop::Slots()[5]));   // the video slot

    EXPECT_TRUE(SupplyShop::Buy(0, shown));
    Kill();
    SupplyKeeper::Instance().LoadContent();
    // The slot has to be sold on disk too, or a restart would sell it again.
    EXPECT_FALSE(SupplyShop::Buy(0, shown));
    EXPECT_EQ(Save().Gold(), 999);
    EXPECT_EQ(Save().GetBuffRemainTime("GOLD_BOOST"), 2 * hour);
}

TEST_F(ShopRules, AKillNeverSeparatesTheStockFromItsPayment) {
    const std::string file = Static::strPathSavedDataNew() + "shop_data.txt";
    Save().AddGold(100'000);
    SetCrystals(10);
    SupplyKeeper::Instance().LoadContent();
    world.Run(0.1f);
    auto state = [] {
        return std::tuple(WriteRecord(SupplyShop::Slots()).Write(), Save().Gold(), Save().Crystal(),
                          SupplyShop::ResetsToday());
    };
    // The reset comes first because it refills the stock: slot 0 was bought in the first pass and
    // could not be sold again in the second. Buy gets a copy of the slot, as the purchase changes
    // the original.
    bool (*const payments[])() = {SupplyShop::ResetForCrystals, [] {
                                      return SupplyShop::Buy(0, SupplyShop::Slot(SupplyShop::Slots()[0])).has_value();
                                  }};
    for (bool isStockWritten : {true, false}) {
        for (auto pay : payments) {
            std::string oldStock = *ReadFile(file);
            ASSERT_TRUE(pay());
            auto paid = state();
            // Puts back the stock file from before the payment, as if the game had died before
            // that file was written. Loading must still arrive at the paid state.
            if (!isStockWritten) WriteFile(file, oldStock);
            Kill();
            SupplyKeeper::Instance().LoadContent();
            EXPECT_EQ(state(), paid) << isStockWritten;
        }
    }
}

// The preferences no longer fit on the disk, but the smaller files do.
TEST_F(ShopRules, AFullDiskNeverSeparatesGoodsFromTheirPayment) {
    Save().AddGold(100'000);
    SetCrystals(10);
    SupplyKeeper::Instance().LoadContent();
    for (int kill = 0; kill < 120; ++kill) Quests().Count(EventID::NOTI_ENEMY_KILLED, 1);
    Quests().SaveQuest();
    world.Run(0.1f);
    auto state = [] {
        return std::tuple(WriteRecord(SupplyShop::Slots()).Write(), Quests().GetQuestJson(), Save().Gold(),
                          Save().Crystal());
    };
    // Taken after a frame has run, so that this state is already on disk and can be found again
    // after the kill.
    const auto before = state();
    const std::string obstacle = DataFolder() + "/preferences.json.new";
    // A directory that is not empty blocks the place where the new preferences would be written.
    std::filesystem::create_directories(obstacle + "/full");
    world.ExpectError("cannot write");
    ASSERT_TRUE(SupplyShop::Buy(0, SupplyShop::Slot(SupplyShop::Slots()[0])));
    ASSERT_TRUE(Quests().Claim("ANY_ENEMY"));
    Preferences::Save();
    std::filesystem::remove_all(obstacle);
    Kill();
    SupplyKeeper::Instance().LoadContent();
    // The payment was lost with the preferences, so the stock and the quest must go back as well,
    // even if their own files were written.
    EXPECT_EQ(state(), before);
}

TEST_F(ShopRules, SuppliesRenewByTheClockAndThreeTimesADay) {
    using enum SupplyShop::Change;
    SupplyKeeper::Instance().LoadContent();
    ASSERT_TRUE(SupplyShop::ClaimForVideo(5, SupplyShop::Slot(SupplyShop::Slots()[5])));
    SetCrystals(4);
    // The resets cost 1 and 2 crystals, which leaves 1 of the 4 and cannot pay 3 for the next. The
    // video gives the third and last reset of the day.
    EXPECT_TRUE(SupplyShop::ResetForCrystals() && SupplyShop::ResetForCrystals());
    EXPECT_FALSE(SupplyShop::ResetForCrystals());   // 1 and 2 are paid, 3 is too much
    EXPECT_TRUE(SupplyShop::ResetForVideo());
    EXPECT_FALSE(SupplyShop::ResetForVideo());
    EXPECT_EQ(Save().Crystal(), 1);
    // Resetting the stock does not bring back the video slot, which has its own waiting time.
    EXPECT_FALSE(SupplyShop::Slots()[5].IsActive);

    // The video slot returns just after 2 hours and the stock just after 4, each reported once.
    // Setting the clock back by a minute renews the stock at once, so a wrong clock cannot hold it
    // up.
    for (auto [seconds, change] :
         {std::pair{2 * hour, None}, {1, VideoSlot}, {0, None}, {2 * hour, Stock}, {0, None}, {-60, Stock}}) {
        Clock::Advance(seconds);
        EXPECT_EQ(SupplyShop::Update(), change) << seconds;
    }
    EXPECT_FALSE(SupplyShop::CanReset());
    // Renewals by the clock did not give back any resets, but midnight does, and the price starts
    // at 1 again.
    Clock::Set(Clock::Midnight() + day);
    EXPECT_EQ(SupplyShop::ResetPrice(), 1);
}

// Gifts

TEST_F(ShopRules, OneGiftADayAroundTheCalendar) {
    // The calendar has 15 gifts, so the sixteenth claim checks that it begins again with day 0.
    for (int index = 0; index < 16; ++index) {
        ASSERT_EQ(DailyGift::Day(), index % 15);
        std::optional<UIReward> gift = DailyGift::Claim();
        ASSERT_TRUE(gift);
        int held = Held(gift->itemReward);
        // Killing the game right after the first two claims is enough to check that a gift is
        // saved at once.
        if (index < 2) Kill();
        EXPECT_EQ(Held(gift->itemReward), held);
        EXPECT_FALSE(DailyGift::Claim());
        if (index == 14) {
            EXPECT_EQ(UIConfig::Instance().GetLootBoxConfig().GetBGReward(gift->itemReward), "Menu/parts/cell_epic");
            EXPECT_EQ(UIConfig::Instance().GetDailyGiftConfig().GetGiftConfig(14)->nameReward, PIECE);
        }
        // One day back and two forward make one day of progress per round. Going back must not
        // allow a claim, not even after the daily quests were refreshed.
        for (int seconds : {-day, 2 * day}) {
            Clock::Advance(seconds);
            Quests().CheckRefeshDailyQuest();
            EXPECT_EQ(DailyGift::CanClaim(), seconds > 0);
        }
    }
}

TEST_F(ShopRules, TheLicencePaysThirtyDaysHoweverItIsClaimed) {
    TradingLicense::Start();
    // The steps add up to 23 hours with 0 boxes, then 5 days and 3 hours with 5. Going back 3 days
    // takes nothing away or adds anything, and 40 days still pay no more than 30.
    for (auto [seconds, boxes] :
         {std::pair{23 * hour, 0}, {4 * day + 4 * hour, 5}, {0, 5}, {-3 * day, 5}, {38 * day, 30}, {day, 30}}) {
        Clock::Advance(seconds);
        TradingLicense::Claim();
        EXPECT_EQ(Save().GetNumberSupplyBox(), boxes);
    }
    TradingLicense::Start();
    Clock::Advance(31 * day);
    // Starting anew must first pay out the 30 unclaimed days. Together with the 30 of the first
    // licence that makes 60 revives, one for each day.
    TradingLicense::Start();   // with the last one still unclaimed
    EXPECT_EQ(Save().FreeRevive(), 60);
}

TEST_F(ShopRules, TwoLicencesPaySixtyDays) {
    for (int days : {2, 25, 25, 25}) {
        // The second licence is bought when 2 revives have been paid. The totals after the claims
        // are 2, 27, 52 and then 60, where they stop although 77 days have passed.
        if (Save().FreeRevive() <= 2) TradingLicense::Start();   // the second one arrives two days late
        Clock::Advance(days * day);
        TradingLicense::Claim();
    }
    EXPECT_EQ(Save().FreeRevive(), 60);
}

// Offers

std::string Offered(ScreenOffer screen) {
    Static::flags.useCustomOffers = true;
    // Ends outdated offers before choosing. Asking is not free of effects: an offer that Choose
    // returns counts as shown, so the same call can give an empty result the next time.
    Offers::Update();
    const Pack* pack = Offers::Choose(screen);
    return pack ? pack->mProductId : "";
}

TEST_F(ShopRules, AnOfferComesUpOnceThenEndsAndReturns) {
    Save().SetCurrentSelectedShipId(0);
    Save().EvolveShip(0);
    Save().EvolveShip(0);   // its last form costs more than a pack holds
    EXPECT_EQ(Offered(ScreenOffer::DEFEAT), "");
    Save().CountRevivePerHour();
    // The second revive within the hour makes the survival kit due, but only the defeat screen
    // brings it up; asking for the main menu does not use it up.
    Save().CountRevivePerHour();
    EXPECT_EQ(Offered(ScreenOffer::BACK_TO_MAIN_MENU), "");
    EXPECT_EQ(Offered(ScreenOffer::DEFEAT), "survival_kit_2");
    EXPECT_EQ(Offered(ScreenOffer::DEFEAT), "");
    EXPECT_EQ(Offered(ScreenOffer::START), "survival_kit_2");   // as a reminder
    // Twelve hours after it was shown the offer has ended, also as a reminder. It can come up
    // again once a full day has passed since then, which the extra second below makes sure of.
    Clock::Advance(12 * hour);
    EXPECT_EQ(Offered(ScreenOffer::START), "");
    EXPECT_EQ(Offered(ScreenOffer::DEFEAT), "");
    Clock::Advance(12 * hour + 1);
    EXPECT_EQ(Offered(ScreenOffer::DEFEAT), "survival_kit_2");
    Offers::MarkBought(TypeCrystalsPacks::SurvivalKit);
    EXPECT_EQ(Offered(ScreenOffer::START), "");
}

TEST_F(ShopRules, AnEvolvePackIsOfferedWhenItCompletesTheSelectedShip) {
    Save().EvolveShip(0);
    // The pack adds 25 pieces, so this is what the player must already own for it to complete the
    // next form. One piece fewer and the pack is not offered.
    int missing = Formula::GetPieceCostToEvolveShip(2) - 25;
    ASSERT_GT(missing, 0);
    Save().SetItemQuantity("VALIANT_PIECES", missing - 1);
    EXPECT_EQ(Offered(ScreenOffer::DEFEAT), "");
    Save().SetItemQuantity("VALIANT_PIECES", missing);
    ASSERT_EQ(Offers::GetListItemCanOffer(ScreenOffer::DEFEAT).size(), 1u);   // the defeat screen's button asks first
    EXPECT_EQ(Offered(ScreenOffer::DEFEAT), "rare_evolve_pack_5");
    EXPECT_EQ(Pack::Find("rare_evolve_pack_5")->Contents().at(0).itemReward, VALIANT_PIECES);
    Clock::Advance(48 * hour);
    Offers::Update();
    // The end of the offer also frees the pack from its ship, so that the next offer can choose
    // another one.
    EXPECT_EQ(Offers::BoundShip(TypeCrystalsPacks::EvolvePackRareShip), -1);
    EXPECT_NE(Static::flags.typePackInHome, TypeCrystalsPacks::EvolvePackRareShip);
}

TEST_F(ShopRules, AnEvolvePackHoldsOnlyPiecesThatAShipNeeds) {
    const Pack& pack = *Pack::Find("rare_evolve_pack_5");
    Save().CreateEvolveRareShipPackTime();
    Save().GetSetShipIdCurrentEvolveRarePack(1);
    Save().SetCurrentSelectedShipId(2);
    // The pack begins with the ship it was bound to and moves on whenever that ship needs no more
    // pieces. The order of the list is the order of these moves.
    for (ITEM_NAME piece : {SPITFIRE_PIECES, REDTAIL_PIECES, VALIANT_PIECES, FIZARD_PIECES}) {
        ASSERT_TRUE(Offers::IsOnSale(pack));
        EXPECT_EQ(pack.Contents().at(0).itemReward, piece);
        Save().AddUnlockShip(pack.ShipId(), EnumValue<SHIP_NAME>(Craft::Ship(pack.ShipId()).name).value());
        // ShipId and Contents are read afresh each time, because evolving the ship can make the
        // pack switch to another one. The loop stops there, so that it does not evolve the next
        // ship too early.
        while (Save().GetShipEvolve(pack.ShipId()) < 3 && pack.Contents().at(0).itemReward == piece)
            Save().EvolveShip(pack.ShipId());
    }
    // When no ship needs pieces any longer, the pack is not sold at all.
    EXPECT_FALSE(Offers::IsOnSale(pack));
}

}   // namespace
