#include "game/data/config/ui_config.h"
#include "game/data/save/supply_keeper.h"
#include "game/data/static.h"
#include "harness/player.h"
#include "platform/base/clock.h"
#include "platform/io/files.h"

namespace {

struct SupplyTest : PlayerTest {
    void SetUp() override {
        PlayerTest::SetUp();
        keeper->SetCurrentLevelUnlock(Static::maxLevel);
        Random::gameplay = Random(5);
        Static::rng = Random(5);
    }
    void TearDown() override { PlayerTest::TearDown(); }

    static SupplyKeeper& Shop() { return SupplyKeeper::Instance(); }
    static Json Slots() { return WriteRecord(Shop().mListItemSupplyProperties); }
    static std::string File() { return Static::strPathSavedDataNew() + "shop_data.txt"; }
};

TEST_F(SupplyTest, FillsNineSlots) {
    std::set<ITEM_NAME> sold;
    for (int round = 0; round < 50; ++round) {
        Shop().CreateNewSupplyShop(false);
        const auto& slots = Shop().mListItemSupplyProperties;
        ASSERT_EQ(slots.size(), 9u);
        EXPECT_EQ(slots[5].TypeCurrency, ItemSupplyTypeCurrency::GoldAds);
        EXPECT_TRUE(slots[5].IsActive);
        EXPECT_EQ(std::ranges::count_if(slots, [](const auto& slot) { return slot.CostDiscount > 0; }), 2);
        for (const ItemSupplyProperties& slot : slots) {
            sold.insert(slot.itemName);
            EXPECT_LE(slot.CostDiscount, slot.Cost * 6 / 10);
        }
    }
    EXPECT_GT(sold.size(), 15u);
    for (ITEM_NAME item : sold) EXPECT_NE(ItemConfig::GetName(item), "") << EnumName(item);
    EXPECT_EQ(ItemConfig::GetName(ITEM_NAME::SPITFIRE_PIECES), "SPITFIRE pieces");
}

TEST_F(SupplyTest, SaveFormat) {
    Shop().mListItemSupplyProperties = {{.itemName = ITEM_NAME::SUPPLY_BOX,
                                         .Cost = 30,
                                         .TypeCurrency = ItemSupplyTypeCurrency::Crystal,
                                         .IsActive = false,
                                         .CostDiscount = 6,
                                         .timeBuff = 1,
                                         .sumItem = 2,
                                         .itemSupplyType = ItemSupplyType::ClassicBox}};
    Shop().SaveSupplyShopData();
    std::string text = SaveLoad::LoadText(Static::strPathSavedDataNew(), "shop_data.txt");
    EXPECT_EQ(text.find('{'), std::string::npos);
    EXPECT_EQ(Static::Decrypt(text),
              R"({"mListItemSupplyProperties":[{"itemName":31,"Cost":30,"TypeCurrency":1,"IsActive":false,)"
              R"("CostDiscount":6,"timeBuff":1,"sumItem":2,"itemSupplyType":6}],"indexItemSupplySlect":-1})");
}

TEST_F(SupplyTest, KeepsStockUntilRefresh) {
    Shop().LoadContent();
    Json slots = Slots();
    Scene::NotifyQuit();
    Clock::Advance(Static::resetSupplyShopTime);
    Restart();
    Shop().LoadContent();
    EXPECT_EQ(Slots(), slots);
    Shop().RefreshSupplyShopCreateNewData();
    EXPECT_EQ(Slots(), slots);
    Clock::Advance(1);
    Shop().RefreshSupplyShopCreateNewData();
    EXPECT_FALSE(Slots() == slots);

    slots = Slots();
    Scene::NotifyQuit();
    Clock::Advance(-60);   // clock set back
    Restart();
    Shop().LoadContent();
    EXPECT_FALSE(Slots() == slots);
}

TEST_F(SupplyTest, RestocksIfFileIsCorrupt) {
    Shop().LoadContent();
    Scene::NotifyQuit();
    for (const char* corrupt : {"rubbish", ""}) {
        WriteFile(File(), corrupt);
        Restart();
        Shop().LoadContent();
        EXPECT_EQ(Shop().mListItemSupplyProperties.size(), 9u);
        EXPECT_GT(ReadFile(File())->size(), 100u);
    }
}

TEST_F(SupplyTest, PaidRefreshKeepsAdCooldown) {
    Shop().LoadContent();
    Clock::Advance(60);
    Shop().ResetSupplyShopByButton();
    EXPECT_FALSE(Shop().mListItemSupplyProperties[5].IsActive);
    EXPECT_EQ(keeper->GetTimeRemainAdsSupplyShopReset(), Static::resetAdsSupplyShopTime - 60);
    EXPECT_EQ(keeper->GetTimeRemainSupplyShopReset(), Static::resetSupplyShopTime);
}

TEST_F(SupplyTest, FeaturesBestAffordableDiscount) {
    auto offer = [](ITEM_NAME item, int cost, int discount, ItemSupplyTypeCurrency currency) {
        return ItemSupplyProperties{.itemName = item, .Cost = cost, .TypeCurrency = currency, .CostDiscount = discount};
    };
    Shop().mListItemSupplyProperties = {offer(ITEM_NAME::FREE_REVIVE, 100, 20, ItemSupplyTypeCurrency::Gold),
                                        offer(ITEM_NAME::SUPPLY_BOX, 10, 4, ItemSupplyTypeCurrency::Crystal),
                                        offer(ITEM_NAME::TRAINING_CARD, 1000, 600, ItemSupplyTypeCurrency::Gold),
                                        offer(ITEM_NAME::SHIELD_BOOST, 100, 0, ItemSupplyTypeCurrency::Gold)};
    Shop().SelectItemSupplyInHome();
    EXPECT_EQ(Shop().indexItemSupplySlect, 1);
    EXPECT_EQ(Static::flags.itemNameSupplyInHome, ITEM_NAME::SUPPLY_BOX);
    EXPECT_EQ(Static::flags.itemNameSupplyInHomeSale, 40);
    keeper->AddGold(1000);
    Shop().SelectItemSupplyInHome();
    EXPECT_EQ(Static::flags.itemNameSupplyInHome, ITEM_NAME::TRAINING_CARD);

    // Without an affordable discount, the first affordable slot is featured.
    for (size_t index : {0u, 1u, 2u}) Shop().mListItemSupplyProperties[index].IsActive = false;
    Shop().SelectItemSupplyInHome();
    EXPECT_EQ(Shop().indexItemSupplySlect, 3);
    EXPECT_EQ(Static::flags.itemNameSupplyInHome, ITEM_NAME::SHIELD_BOOST);
    EXPECT_EQ(Static::flags.itemNameSupplyInHomeSale, 0);
}

}   // namespace
