#include "game/battle/modes/game_controller.h"
#include "game/data/save/supply_keeper.h"
#include "game/screens/hangar/craft.h"
#include "game/screens/home/ui_home_controller.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/screens/rewards/popup_rewards_received.h"
#include "game/screens/shop/legacy/gacha_controller.h"
#include "game/screens/shop/loot_box_controller.h"
#include "game/screens/shop/popup_confirm_pack.h"
#include "game/screens/shop/popup_custom_offer_controller.h"
#include "game/screens/shop/popup_daily_gift.h"
#include "game/screens/shop/popup_open_box.h"
#include "game/screens/shop/shop_screen.h"
#include "game/screens/shop/supply_popups.h"
#include "game/screens/shop/trading_license_popup.h"
#include "game/session/shop/trading_license.h"
#include "game/ui/popup_not_enought.h"
#include "harness/shopper.h"
#include "platform/base/clock.h"
#include "platform/input/keys.h"

namespace {

using Shop = ShopCrystalSupplyController;

struct ShopScreens : ShopperTest {
    static UINavigatorController* Navigator() { return UINavigatorController::Instance(); }

    void PressBack() {
        Keys::Press(Key::Back);
        world.Run(0.3f);
    }
    void TapSlot(size_t slot) {
        world.Tap(Shop::Instance()->GetNode()->Child("Supplies/Cards")->Child(slot));
        world.Run(0.3f);
    }
    // Taps one spot twice, whatever is there by the second time.
    void DoubleTap(const Node* node, float gap) {
        ASSERT_TRUE(node);
        Vec2 spot = node->WorldPosition();
        for (float wait : {gap, 0.4f}) {
            world.Press(spot);
            world.Run(0.02f);
            world.Release();
            world.Run(wait);
        }
    }
};

TEST_F(ShopScreens, BuysCrystalsInTheTestStore) {
    SetCrystals(0);
    GoHome();
    Tap(Navigator(), "Header/Crystals");
    for (const char* answer : {"Cancel", "Buy"}) {
        Tap(Shop::Instance(), "List/View/Content/Crystals/crystal_small_2");
        Tap(PopupConfirmPack::Instance(), "Frame/Buy");
        EXPECT_EQ(Save().Crystal(), 0);
        world.Tap(std::string("TestStore(Clone)/Sheet/Frame/Buttons/") + answer);
        world.Run(0.3f);
    }
    EXPECT_EQ(Save().Crystal(), 10);
    ASSERT_TRUE(PopupRewardsReceived::IsOpen());
    PressBack();
    EXPECT_TRUE(Shop::IsOpen());
    PressBack();
    EXPECT_TRUE(UIHomeController::IsOpen());
}

TEST_F(ShopScreens, SuppliesAreBoughtForGoldOrAVideo) {
    GoHome();
    Tap(Navigator(), "Header/Gold");
    TapSlot(0);
    ASSERT_TRUE(PopupNotEnought::IsOpen());
    PressBack();

    Save().AddGold(5000);
    int boosters = Save().BoosterGunCount();
    TapSlot(0);
    Clock::Advance(Static::resetSupplyShopTime + 1);
    world.Run(0.1f);
    SupplyKeeper::Instance().mListItemSupplyProperties[0].Cost += 1;
    Tap(PopupConfirmSupplyItem::Instance(), "Frame/Buy");
    EXPECT_EQ(Save().BoosterGunCount(), boosters);   // the stock changed under the popup

    int gold = Save().Gold() - SupplyShop::PriceOf(SupplyShop::Slots()[0]);
    world.Run(3);
    TapSlot(0);
    Tap(PopupConfirmSupplyItem::Instance(), "Frame/Buy");
    EXPECT_EQ(Save().Gold(), gold);
    EXPECT_EQ(Save().BoosterGunCount(), boosters + 3);
    PressBack();

    for (bool isWatched : {false, true}) {
        TapSlot(5);
        Tap(PopupConfirmSupplyItem::Instance(), "Frame/Buy");
        WatchVideo(isWatched);
        EXPECT_EQ(Save().Gold(), gold + (isWatched ? 1000 : 0));
    }
}

TEST_F(ShopScreens, PiecesOfFinishedCraftsAreMarked) {
    GoHome();
    SupplyKeeper::Instance().LoadContent();
    Save().UnlockDrone(DRONE_NAME::Falcon);
    for (ITEM_NAME piece : {ITEM_NAME::VALIANT_PIECES, ITEM_NAME::FALCON_PART}) {
        for (int rank = 1; rank <= 4; ++rank) {
            SupplyKeeper::Instance().mListItemSupplyProperties[0].itemName = piece;
            PopupConfirmSupplyItem::Open(0);
            const Node* held = PopupConfirmSupplyItem::Instance()->GetNode()->Child("Frame/Item/Held");
            EXPECT_EQ(held->Get<Text>()->text.ends_with("Highest rank"), rank == 4) << EnumName(piece) << rank;
            PopupConfirmSupplyItem::Close();
            if (piece == ITEM_NAME::VALIANT_PIECES) Save().EvolveShip(0);
            else Save().EvolveDrone(DRONE_NAME::Falcon);
        }
    }
}

TEST_F(ShopScreens, OpensWhenNoShipHasAFurtherRank) {
    for (int id = 0; id < Craft::ShipCount(); ++id) {
        Save().AddUnlockShip(id, SHIP_NAME{id});
        while (!Craft::Ship(id).IsLastForm()) Save().EvolveShip(id);
    }
    GoHome();
    Shop::Open(ShopPage::Packs);
    EXPECT_TRUE(Shop::IsOpen());
}

TEST_F(ShopScreens, HomeButtonsLeadToTheirPurchase) {
    Save().AddGold(100'000);
    Static::flags.typePackInHome = TypeCrystalsPacks::ReinforcementPack;
    GoHome();
    Tap(UIHomeController::Instance(), "Offers/Pack");
    EXPECT_TRUE(PopupConfirmPack::IsOpen());
    PressBack();
    PressBack();
    Tap(UIHomeController::Instance(), "Offers/Supply");
    EXPECT_TRUE(PopupConfirmSupplyItem::IsOpen());
}

TEST_F(ShopScreens, StartUpShowsGiftThenLicenceThenOffer) {
    TradingLicense::Start();
    Clock::Advance(2 * Clock::secondsPerDay);
    Save().SetGetStaterPack1stWinLevel(1);
    CheckLiveTime::isDailyGiftShowed = false;
    Static::flags.useCustomOffers = true;
    int gold = Save().Gold();
    GoHome();
    world.Run(0.6f);
    Tap(PopupDailyGift::Instance(), "Frame/Claim");
    PopupDailyGift::Instance()->Claim_OnClick();
    EXPECT_EQ(Save().Gold(), gold + 300);
    Tap(PopupDailyGift::Instance(), "Received/Stage/Ok");

    world.Run(0.6f);
    EXPECT_FALSE(PopupCustomOfferController::IsOpen());
    TradingLicensePopup* licence = TradingLicensePopup::Instance();
    ASSERT_TRUE(licence);
    licence->Claim_OnClick();
    licence->Claim_OnClick();
    EXPECT_EQ(Save().Gold(), gold + 2300);

    world.Run(0.4f);
    Tap(PopupCustomOfferController::Instance(), "Frame/Buy");
    ASSERT_TRUE(PopupConfirmPack::IsOpen());
    Clock::Advance(3 * Clock::secondsPerDay);
    world.Run(0.1f);
    EXPECT_FALSE(PopupConfirmPack::IsOpen());   // the offer has ended
}

// In a game that is never restarted, each new gift waits among the daily quests.
TEST_F(ShopScreens, LicencePaysOnceADayAfterTheGift) {
    constexpr int licenceDays = 30;
    TradingLicense::Start();
    GoHome();
    int payments = 0;
    for (int day = 1; day <= licenceDays + 1; ++day) {
        Clock::Advance(Clock::secondsPerDay);
        Static::flags.canShowPopupCustomOfferBackToMain = day % 2 == 0;   // as after a battle
        if (day % 2 == 0) GoHome();
        world.Run(1.1f);   // until the new quests are there
        for (bool isCollecting : {false, true, true}) {
            PopupDailyGift::Open();
            if (isCollecting) PopupDailyGift::Instance()->Claim_OnClick();
            PopupDailyGift::Instance()->Dismiss();
            world.Run(0.6f);
            if (!TradingLicensePopup::IsOpen()) continue;
            if (isCollecting) TradingLicensePopup::Instance()->Claim_OnClick();
            else TradingLicensePopup::Instance()->Dismiss();
            payments += isCollecting;
        }
        EXPECT_EQ(payments, std::min(day, licenceDays));
    }
}

TEST_F(ShopScreens, ADoubleTapPaysOnce) {
    Save().AddGold(100'000);
    for (float gap : {0.02f, 0.1f, 0.25f}) {
        SCOPED_TRACE(gap);
        Clock::Advance(Clock::secondsPerDay);
        SetCrystals(100);
        GoHome();
        Shop::Open(ShopPage::Supplies);
        world.Run(1);
        Tap(Shop::Instance(), "Supplies/Top/Renew");
        DoubleTap(PopupConfirmResetSupplyShop::Instance()->GetNode()->Child("Frame/Buttons/Pay"), gap);
        EXPECT_EQ(Save().Crystal(), 99);

        world.Run(0.5f);
        int gold = Save().Gold() - SupplyShop::PriceOf(SupplyShop::Slots()[0]);
        TapSlot(0);
        DoubleTap(PopupConfirmSupplyItem::Instance()->GetNode()->Child("Frame/Buy"), gap);
        EXPECT_EQ(Save().Gold(), gold);

        GoHome();
        PopupConfirmPack::Open(*ItemCrystalsPacksData::Find("crystal_small_2"));
        world.Run(0.3f);
        DoubleTap(PopupConfirmPack::Instance()->GetNode()->Child("Frame/Buy"), gap);
        DoubleTap(Scene::Find("TestStore(Clone)/Sheet/Frame/Buttons/Buy"), gap);
        EXPECT_FALSE(Scene::Find("TestStore(Clone)"));
        EXPECT_EQ(Save().Crystal(), 109);

        GoHome();
        Save().AddFreeSupplyBox(4 - Save().GetNumberSupplyBox());
        Navigator()->SwitchTab(TAB_TYPE::TAB_GACHA);
        world.Run(0.3f);
        DoubleTap(LootBoxController::Instance()->GetNode()->FindDescendant("One"), gap);
        PopupOpenBox::Instance()->SetEnableClosePopup();
        world.Run(0.5f);
        DoubleTap(PopupOpenBox::Instance()->GetNode()->Child("After/Buttons/One"), gap);
        Kill();
        EXPECT_EQ(Save().GetNumberSupplyBox(), 2);
    }
}

TEST_F(ShopScreens, NothingBehindAVideoOrTheStoreCanBeReached) {
    GoHome();
    Navigator()->SwitchTab(TAB_TYPE::TAB_GACHA);
    SetCrystals(22);
    world.Run(0.3f);
    const Node* five = LootBoxController::Instance()->GetNode()->FindDescendant("Five");
    LootBoxController::Instance()->OpenBoxWatchAds_OnClick();
    DoubleTap(five, 0.1f);
    PressBack();   // asks whether to give up
    EXPECT_TRUE(LootBoxController::IsOpen());
    EXPECT_EQ(Save().Crystal(), 22);

    GoHome();   // the video ends with its scene, and doesn't block the next
    Navigator()->SwitchTab(TAB_TYPE::TAB_GACHA);
    LootBoxController::Instance()->OpenBoxWatchAds_OnClick();
    WatchVideo(true);
    Kill();
    EXPECT_EQ(Save().GetNumberSupplyBox(), 1);

    GoHome();
    PopupConfirmPack::Open(*ItemCrystalsPacksData::Find("crystal_small_2"));
    PopupConfirmPack::Instance()->Buy();
    world.Run(0.3f);
    Tap(PopupConfirmPack::Instance(), "Frame/Close");
    EXPECT_TRUE(PopupConfirmPack::IsOpen());
    PressBack();
    EXPECT_FALSE(Scene::Find("TestStore(Clone)"));
    EXPECT_EQ(Save().Crystal(), 22);
}

TEST_F(ShopScreens, TheOfferAfterADefeatCanBeBoughtThere) {
    Static::flags.useCustomOffers = true;
    Save().SetItemQuantity("VALIANT_PIECES", 30);
    world.LoadScene("SceneInGame");
    world.Run(3);
    GameController::Instance()->LoseBattle(true);
    world.Run(3);
    world.Tap(Scene::Find("UICanvas")->Child("Safe/Offer"));
    world.Run(0.3f);
    Tap(PopupCustomOfferController::Instance(), "Frame/Buy");
    Tap(PopupConfirmPack::Instance(), "Frame/Buy");
    world.Tap("TestStore(Clone)/Sheet/Frame/Buttons/Buy");
    world.Run(0.6f);
    ASSERT_TRUE(PopupRewardsReceived::IsOpen());
    PressBack();
    world.Run(2);
    EXPECT_FALSE(PopupRewardsReceived::IsOpen());
    EXPECT_EQ(Scene::SceneName(), "SceneInGame");   // the back key closed only the popup
    Kill();
    EXPECT_EQ(Held(ITEM_NAME::VALIANT_PIECES), 55);
}

TEST_F(ShopScreens, TheLessonOpensABoxWhoseShowCanBeSkipped) {
    for (int lesson = 0; lesson < static_cast<int>(TutorialData::MAX); ++lesson) {
        if (TutorialData{lesson} != TutorialData::Gacha) Save().AddTutorialSuccess(TutorialData{lesson});
    }
    Save().ChangeEnableTutorial(true);
    Save().AddFreeSupplyBox(2);
    GoHome();
    world.Run(1);
    for (int step = 0; step < 2; ++step) {
        const Node* hand = Scene::Find("UICanvas/TutorialMarker(Clone)/Pointer");
        ASSERT_TRUE(hand) << step;
        world.Tap(hand);
        world.Run(0.4f);
    }
    EXPECT_TRUE(Save().GetTutorialQueue().empty());
    ASSERT_TRUE(PopupOpenBox::IsOpen());
    auto isOver = [] { return PopupOpenBox::Instance()->GetNode()->Child("After")->IsActive(); };
    Tap(PopupOpenBox::Instance(), "Skip");
    EXPECT_FALSE(isOver());   // too early
    world.Run(0.4f);
    Tap(PopupOpenBox::Instance(), "Skip");
    EXPECT_TRUE(isOver());

    Tap(PopupOpenBox::Instance(), "After/Buttons/One");
    EXPECT_EQ(Save().GetNumberSupplyBox(), 0);
    world.Run(4.1f);
    EXPECT_FALSE(isOver());
    world.Run(0.4f);
    EXPECT_TRUE(isOver());
    PressBack();
    EXPECT_TRUE(LootBoxController::IsOpen() && !PopupOpenBox::IsOpen());
}

TEST_F(ShopScreens, OldScreensNeedTheDeveloperSwitch) {
    GoHome();
    EXPECT_FALSE(UIHomeController::Instance()->GetNode()->Child("Developer")->IsActive());
    Static::flags.inTesting = true;
    GoHome();
    SetCrystals(5);
    Tap(UIHomeController::Instance(), "Developer/Layers");
    Tap(GachaController::Instance(), "Box/Summary/Open");
    EXPECT_TRUE(PopupOpenBox::IsOpen());

    GoHome();
    Tap(UIHomeController::Instance(), "Developer/Wheel");
    ASSERT_TRUE(world.RunUntil([] { return Scene::SceneName() == "GachaScene"; }, 2));
    world.Run(1.5f);
    int gold = Save().Gold();
    for (int tap = 0; tap < 2; ++tap) world.Tap("UICanvas/Controls/Spin");
    world.Run(3.5f);
    EXPECT_EQ(Save().Gold(), gold - 5);
    const Node* wheel = Scene::Find("UICanvas/Wheel");
    EXPECT_NEAR(wheel->Child(wheel->ChildCount() - 1)->LocalPosition().x, 0, 1);   // the winner stops in front
}

}   // namespace
