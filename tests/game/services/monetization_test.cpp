#include "game/battle/hud/ui_navi_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/player/ships/base_ship.h"
#include "game/screens/developer/export_iap.h"
#include "game/screens/results/gold_offer.h"
#include "game/screens/results/popup_defeat.h"
#include "game/screens/results/popup_die_count_down.h"
#include "game/screens/results/popup_menu_in_game.h"
#include "game/screens/rewards/popup_rewards_received.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/monetization/ads_manager.h"
#include "game/services/monetization/sandbox_store.h"
#include "game/session/shop/offers.h"
#include "game/session/shop/purchase_bonus_damage.h"
#include "game/ui/base_box.h"
#include "harness/shopper.h"
#include "harness/slow_disk.h"
#include "platform/base/clock.h"
#include "platform/io/files.h"
#include "platform/io/save_files.h"
#include "platform/net/web.h"
#include "platform/ui/color_rect.h"

namespace {

using Pack = ItemCrystalsPacksData;

struct Purchases : ShopperTest {
    bool Buy(const char* productId) {
        return Pack::Find(productId)->Buy({screen, [this](const std::vector<UIReward>&) { ++successes; },
                                           [this](PurchaseFailureReason) { ++failures; }});
    }

    Component* screen = Node::Create("Screen")->Add<ColorRect>();
    int successes = 0, failures = 0;
};

TEST_F(Purchases, EveryProductGrantsWhatItsPackShows) {
    FakeStore& store = FakeStore::Connect().Ready();
    ASSERT_EQ(store.products.size(), Pack::All().size());
    for (const StoreProduct& product : store.products) {
        std::vector<UIReward> shown = Pack::Find(product.id)->Contents();
        std::vector<int> before;
        for (const UIReward& reward : shown) before.push_back(Held(reward.itemReward));
        ASSERT_TRUE(Buy(product.id.c_str()));
        store.listener->ProcessPurchase(store.requests.back());
        for (size_t index = 0; index < shown.size(); ++index)
            EXPECT_EQ(Held(shown[index].itemReward) - before[index], shown[index].sumReward) << product.id;
    }
    EXPECT_EQ(Save().GetSumPurchasedIAP(), successes);
    EXPECT_FALSE(Save().IsActiveSubscription());
    EXPECT_FALSE(Offers::IsOnSale(*Pack::Find("starterpack_3")));
    EXPECT_EQ(GrantPurchaseCompensation().size(), 1u);
}

TEST_F(Purchases, ANewLicenceShowsWhatTheLastOneStillOwed) {
    FakeStore& store = FakeStore::Connect().Ready();
    Save().CreateSubscriptionPackPurchaseTime();
    Clock::Advance(31 * Clock::secondsPerDay);
    std::map<ITEM_NAME, float> shown;
    Pack::Find("trading_license_7")->Buy({screen, [&](const std::vector<UIReward>& goods) {
                                              for (const UIReward& reward : goods)
                                                  shown[reward.itemReward] += reward.sumReward;
                                          }});
    store.listener->ProcessPurchase(store.requests.back());
    using enum ITEM_NAME;
    EXPECT_EQ(shown,
              (std::map<ITEM_NAME, float>{
                  {CRYSTAL_SMALL_AMOUNT, 12}, {GOLD_SMALL_AMOUNT, 30'000}, {FREE_REVIVE, 30}, {SUPPLY_BOX, 30}}));
}

TEST_F(Purchases, ConnectsOnlyWithANetworkAndRetriesAfterAFailure) {
    Web::SetFake(Web::Fake{.hasNetwork = false});
    FakeStore& store = FakeStore::Connect();
    world.Run(6);
    EXPECT_EQ(store.initializations, 0);
    EXPECT_FALSE(Buy("crystal_small_1"));
    Web::SetFake(Web::Fake{});
    world.Run(11);
    EXPECT_EQ(store.initializations, 1);   // an unanswered request isn't repeated
    store.listener->OnInitializeFailed("busy");
    world.Run(5.1f);
    EXPECT_EQ(store.initializations, 2);
    EXPECT_EQ(Purchaser::GetPriceLocalProduct("crystal_small_1"), "$0.99");
    store.Ready();
    EXPECT_EQ(Purchaser::GetPriceLocalProduct("crystal_small_1"), "1,00 €");
}

TEST_F(Purchases, GrantsOnceThroughFailuresDoubleTapsAndRedelivery) {
    FakeStore& store = FakeStore::Connect().Ready();
    SetCrystals(0);
    for (auto reason : {PurchaseFailureReason::UserCancelled, PurchaseFailureReason::Unknown}) {
        ASSERT_TRUE(Buy("crystal_small_2"));
        store.listener->OnPurchaseFailed("crystal_small_2", reason);
    }
    EXPECT_EQ(failures, 2);
    EXPECT_EQ(Save().Crystal(), 0);

    ASSERT_TRUE(Buy("crystal_small_2"));
    EXPECT_FALSE(Buy("crystal_small_2"));
    StoreTransaction paid = store.requests.back();
    store.listener->ProcessPurchase(paid);
    EXPECT_EQ(successes, 1);

    Kill();   // within the same frame, and before the store has heard that it is finished
    EXPECT_EQ(Save().Crystal(), 10);
    FakeStore& restarted = FakeStore::Connect().Ready();
    restarted.listener->ProcessPurchase(paid);
    EXPECT_EQ(Save().Crystal(), 10);
    EXPECT_EQ(Save().GetSumPurchasedIAP(), 1);
    EXPECT_EQ(restarted.finished, std::vector{paid.id});
}

TEST_F(Purchases, StaysPendingWhileTheSaveCannotBeWritten) {
    FakeStore& store = FakeStore::Connect().Ready();
    SaveFiles::Protect("/");
    ASSERT_TRUE(Buy("crystal_small_2"));
    for (int delivery = 0; delivery < 2; ++delivery) store.listener->ProcessPurchase(store.requests.back());
    EXPECT_EQ(successes, 1);
    EXPECT_TRUE(store.finished.empty());
    SaveFiles::Reset();
}

TEST_F(Purchases, ALateAnswerGrantsTheShipThatWasShown) {
    FakeStore& store = FakeStore::Connect().Ready();
    Save().GetSetShipIdCurrentEvolveRarePack(2);
    ASSERT_TRUE(Buy("rare_evolve_pack_5"));
    Save().GetSetShipIdCurrentEvolveRarePack(-1);
    GoHome();
    store.listener->ProcessPurchase(store.requests.back());
    world.Run(0.1f);
    EXPECT_EQ(successes, 0);   // its screen is gone
    EXPECT_EQ(Held(ITEM_NAME::REDTAIL_PIECES), 25);
    EXPECT_TRUE(PopupRewardsReceived::IsOpen());
}

TEST_F(Purchases, SandboxDeliversWhatWasPaidBeforeAKill) {
    int crystals = Save().Crystal();
    SaveFiles::Write(Static::strPathSavedDataNew() + "sandbox_store.json",
                     R"({"pending": [{"id": "7", "productId": "crystal_large_20", "payload": ""}]})");
    for (int restart = 0; restart < 2; ++restart) {
        Kill();
        EXPECT_EQ(Save().Crystal(), crystals + 145);
    }
    EXPECT_EQ(Purchaser::Instance().RestorePurchases(), 0);
}

// Ten dollars at first, and one more a day.
TEST_F(Purchases, TheTestStoreDeclinesWhatTheWalletDoesNotCover) {
    Static::flags.hasWallet = true;
    auto buys = [&](const char* productId) {
        int before = successes;
        EXPECT_TRUE(Buy(productId));
        world.Run(0.3f);
        world.Tap("TestStore(Clone)/Sheet/Frame/Buttons/Buy");
        world.Run(0.3f);
        if (PopupRewardsReceived::IsOpen()) PopupRewardsReceived::Close();
        return successes > before;
    };
    EXPECT_FALSE(buys("crystal_large_20"));
    EXPECT_TRUE(buys("crystal_medium_5"));
    EXPECT_TRUE(buys("crystal_medium_5"));
    EXPECT_FALSE(buys("crystal_small_1"));
    EXPECT_EQ(failures, 2);
    Clock::Advance(Clock::secondsPerDay);
    EXPECT_TRUE(buys("crystal_small_1"));
    EXPECT_FALSE(buys("crystal_small_1"));
    Clock::Advance(1000 * Clock::secondsPerDay);
    EXPECT_FALSE(buys("crystal_large_20"));
    EXPECT_TRUE(buys("crystal_medium_5"));
}

// The game would stand still meanwhile.
TEST_F(Purchases, NobodyWaitsUntilTheTestStoreHasFinished) {
    struct : StoreListener {
        void OnInitialized(std::vector<StoreProduct>) override {}
        void OnInitializeFailed(const std::string&) override {}
        void ProcessPurchase(const StoreTransaction&) override {}
        void OnPurchaseFailed(const std::string&, PurchaseFailureReason) override {}
    } listener;
    const std::string file = Static::strPathSavedDataNew() + "sandbox_store.json";
    SaveFiles::Write(file, R"({"pending": [{"id": "7", "productId": "crystal_large_20", "payload": ""}]})");
    SandboxStore store;
    store.Initialize({}, listener);
    const SlowDisk disk;
    store.Finish("7");
    EXPECT_NE(ReadFile(file)->find("crystal_large_20"), std::string::npos);
    SaveFiles::Flush();
    EXPECT_EQ(ReadFile(file)->find("crystal_large_20"), std::string::npos);
}

TEST_F(Purchases, CrystalsBoughtAtTheReviveOfferPayForIt) {
    SetCrystals(0);
    UIPlayerInfor::Instance()->SetCurrentLevel(6);
    world.LoadScene("SceneInGame");
    world.Run(0.3f);
    UINaviInGame::Instance()->ShowPopupDieCownDown(0.5f);
    world.Run(0.5f);
    auto* revive = Scene::Find<PopupDieCountDown>();
    revive->BuyCrystalOnclick();
    world.Run(7);   // longer than the countdown
    world.Tap("TestStore(Clone)/Sheet/Frame/Buttons/Buy");
    ASSERT_TRUE(revive->IsOpen());
    revive->ReviveAds();
    revive->ReviveAds();
    WatchVideo(true);
    EXPECT_FALSE(AdsManager::ShowingAds());
    EXPECT_EQ(revive->numRevive, 1);
    EXPECT_EQ(Save().Crystal(), 10);
}

TEST_F(Purchases, ResultPopupsPayForEachVideoOnce) {
    auto boosters = [] {
        return Save().BoosterGunCount() + Save().BoosterShieldCount() + Save().BoosterOverloadCount();
    };
    world.LoadScene("SceneInGame");
    world.Run(0.3f);
    UINaviInGame::Instance()->ShowPopupLose();
    world.Run(2);
    int held = boosters();
    for (bool isWatched : {false, true}) {
        for (int tap = 0; tap < 2; ++tap) Scene::Find<PopupDefeat>()->BoosterOnClick();
        WatchVideo(isWatched);
        EXPECT_EQ(boosters(), held + isWatched);
    }

    world.LoadScene("SceneInGame");
    world.Run(0.3f);
    UINaviInGame::Instance()->ShowPopupVictory(true, true, true, {100, 100, 100});
    ASSERT_TRUE(world.RunUntil([] { return Scene::Find<GoldOffer>() != nullptr; }, 10));
    world.Run(2);
    int gold = Save().Gold();
    Node* offer = Scene::Find<GoldOffer>()->GetNode();
    float offerY = offer->WorldPosition().y;
    for (int tap = 0; tap < 2; ++tap) Scene::Find<GoldOffer>()->DoubleGold_OnClick();
    WatchVideo(true);
    world.Run(0.5f);
    EXPECT_NEAR(offer->Parent()->Child("Next")->WorldPosition().y, offerY, 0.15f);   // it closes the gap
    int paid = Save().Gold();
    EXPECT_GT(paid, gold);
    Kill();
    EXPECT_EQ(Save().Gold(), paid);
}

TEST_F(Purchases, CompensatesPurchasesOnce) {
    constexpr const char* earlierMark = "AddPurchaseFoUserError3_rare_evolve_pack_10";
    enum class Version { This, MarkedPurchases, MarkedUserData };
    for (auto [version, pieces] :
         {std::pair{Version::This, 110}, {Version::MarkedPurchases, 110}, {Version::MarkedUserData, 0}}) {
        SCOPED_TRACE(pieces);
        Save().NewData();
        for (int time = 0; time < 2; ++time) Save().Purchase("rare_evolve_pack_10", 0, 9.99f, 0);
        if (version == Version::MarkedPurchases) Save().SetFirstTimeProgression(earlierMark);
        if (version == Version::MarkedUserData) GameData::Instance()->AddValue(earlierMark, 1);
        GoHome();
        EXPECT_EQ(BaseBox::CurrentBaseBox() != nullptr, pieces > 0);
        Kill();   // and the user data is gone, which backups leave out too
        GoHome();
        EXPECT_FALSE(BaseBox::CurrentBaseBox());
        EXPECT_EQ(Held(Pack::Find("rare_evolve_pack_10")->Contents().front().itemReward), 3 + pieces);
    }
}

TEST_F(Purchases, DamageBonusDecaysOnlyInBattleAndIsCapped) {
    PurchaseBonusDamage& bonus = PurchaseBonusDamage::Instance();
    auto pass = [&](int seconds) {
        while (seconds-- > 0) bonus.CountStackPer1Second();
    };
    bonus.AddStackByPurchase(5);
    pass(500);
    EXPECT_EQ(Save().GetStackPurchaseBonusDamage(), 20);
    world.LoadScene("SceneInGame");
    pass(125);
    EXPECT_NEAR(Save().GetStackPurchaseBonusDamage(), 19, 0.02f);

    bonus.AddStackByPurchase(100);
    Static::flags.enble_buff_damage_purchase = 1;
    bonus.ChangeBuffDamage();
    EXPECT_FLOAT_EQ(GameController::Instance()->playerShip->listShips.front()->damageBuff, 1.3f);
    pass(1);
    EXPECT_NEAR(Save().GetStackPurchaseBonusDamage(), 30, 0.02f);
    pass(4000);
    EXPECT_EQ(Save().GetStackPurchaseBonusDamage(), 0);
    EXPECT_EQ(GameController::Instance()->playerShip->listShips.front()->damageBuff, 1);
}

TEST_F(Purchases, DamageBonusReachesEndlessModeAtOnce) {
    Static::flags.enble_buff_damage_purchase = 1;
    auto damageInEndless = [&] {
        world.LoadScene("SceneEndless");
        world.Run(2.5f);
        return GameController::Instance()->playerShip->listShips.front()->damageBuff;
    };
    for (float damage : {1.12f, 1.24f}) {
        PurchaseBonusDamage::Instance().AddStackByPurchase(1);
        EXPECT_NEAR(damageInEndless(), damage, 0.001f);
    }
    Kill();
    EXPECT_NEAR(damageInEndless(), 1.24f, 0.001f);
}

TEST_F(Purchases, ExportsTheCatalogue) {
    auto* tool = Node::Create("Export")->Add<IAP1::ExportIAP>();
    tool->txtIAP = R"({"listIAP": [{"id": "brave_pack_20", "type": 1}]})";
    tool->Load();
    tool->SetTittle();
    tool->dataIap.products.at(0).googlePrice->num = 19.99;
    tool->Export();
    std::string exported = ReadFile(DataFolder() + "/Resources/IAPProductCatalog.json").value();
    Json product = Json::Parse(exported)["products"].Items().at(0);
    EXPECT_EQ(product["defaultDescription"]["title"].AsString(), "Brave pack 20");
    EXPECT_EQ(product["googlePrice"]["data"].Write(), "[1999,0,0,131072]");

    WriteFile(DataFolder() + "/Resources/Txt.json", exported);
    tool->Load2();
    for (const char* id : {"brave_pack_20", "survival_kit_2"}) tool->AddProduct(id);
    tool->Export2();
    EXPECT_EQ(Json::Parse(*ReadFile(DataFolder() + "/Resources/Txt.json"))["products"].Size(), 2u);
}

// A network that does nothing until the test answers for it.
struct FakeNetwork : ICustomAds {
    bool IsRewardVideoAvailable() const override { return isReady; }
    void ShowRewardVideo(std::function<void(bool)> done) override { videos.push_back(done); }
    bool IsInterstitialAvailable() const override { return isReady; }
    void ShowInterstitial(std::function<void()> closed) override { interstitials.push_back(closed); }
    bool IsBannerAvailable() const override { return isReady; }
    void ShowBanner(BannerPosition, BannerType, std::function<void(bool)> done) override { done(loadsBanner); }

    bool isReady = true, loadsBanner = true;
    std::vector<std::function<void(bool)>> videos;
    std::vector<std::function<void()>> interstitials;
};

struct Ads : ShopperTest {
    using Answer = std::function<void(const std::string&)>;
    static constexpr const char* secondThenFirst = R"({"lastTimeShowInterstitial": 5, "advertiserSettings": [
        {"advertiser": 9, "useSDK": true}, {"advertiser": 1, "useSDK": true}, {"advertiser": 0, "useSDK": true}]})";

    void Connect() {
        networks.clear();
        auto create = [this](SupportedAdvertisers type) -> std::unique_ptr<ICustomAds> {
            if (type > SupportedAdvertisers::EngineNetwork) return nullptr;
            auto network = std::make_unique<FakeNetwork>();
            networks.push_back(network.get());
            return network;
        };
        ads.Connect({create, [this](const std::string&, Answer answer) { settings = answer; },
                     [this](const std::string&, Answer answer) { fallback = answer; }});
    }

    Advertisements& ads = Advertisements::Instance();
    std::vector<FakeNetwork*> networks;
    Answer settings, fallback;
};

TEST_F(Ads, SettingsFallBackWhenTheirSourcesStaySilent) {
    Connect();
    fallback(secondThenFirst);
    world.Run(3.9f);
    EXPECT_FALSE(AdsManager::IsNetworkAvailable());
    world.Run(0.2f);
    EXPECT_EQ(networks.size(), 2u);
    settings(secondThenFirst);
    EXPECT_EQ(networks.size(), 2u);

    Connect();
    world.Run(10.1f);
    EXPECT_EQ(networks.size(), 1u);   // the shipped settings

    Connect();
    settings("{broken");
    world.ExpectError("APIInfo");
    EXPECT_EQ(networks.size(), 1u);
}

TEST_F(Ads, EachVideoAnswersItsOwnRequestOnce) {
    Connect();
    settings(secondThenFirst);
    std::string answers;
    auto request = [&](const char* name) {
        return AdsManager::ShowRewardVideoAds(
            [&answers, name](bool watched) { answers += name + std::to_string(watched); });
    };
    EXPECT_TRUE(request("a"));   // stays silent for now
    networks[0]->isReady = false;
    EXPECT_TRUE(request("b"));
    networks[1]->isReady = false;
    EXPECT_FALSE(request("c"));
    EXPECT_EQ(AnalyticsManager::GetRecentEventName(0), "fake_ad_click");
    networks[1]->videos.at(0)(true);
    networks[1]->videos.at(0)(true);
    networks[0]->videos.at(0)(false);
    EXPECT_EQ(answers, "b1a0");
}

TEST_F(Ads, InterstitialsKeepTheirIntervalAndBannersTryEachNetwork) {
    Connect();
    settings(secondThenFirst);
    int closed = 0;
    auto show = [&](float thenWait) {
        ads.ShowInterstitial([&] { ++closed; });
        world.Run(thenWait);
    };
    show(4);
    EXPECT_EQ(closed, 0);
    networks[0]->interstitials.at(0)();
    show(1.1f);   // too soon; it doesn't restart the interval
    EXPECT_EQ(closed, 2);
    show(5.1f);
    EXPECT_EQ(networks[0]->interstitials.size(), 2u);

    for (bool loads : {false, true}) {
        networks[0]->loadsBanner = loads;
        networks[1]->loadsBanner = false;
        ads.ShowBanner(BannerPosition::Bot, BannerType::Banner, SupportedAdvertisers::PrimaryNetwork);
        EXPECT_EQ(ads.IsBannerOnScreen(), loads);
    }

    ads.RemoveAds();
    show(0.1f);
    EXPECT_EQ(closed, 3);
    EXPECT_FALSE(ads.IsBannerOnScreen());
    EXPECT_TRUE(ads.IsRewardVideoAvailable());
}

TEST_F(Ads, LeavingABattleAsksForAnInterstitialUnlessItIsATryOut) {
    Connect();
    settings(secondThenFirst);
    for (auto [scene, asked] : {std::pair{"SceneTestShip", 0u}, {"SceneInGame", 1u}}) {
        world.LoadScene(scene);
        world.Run(0.3f);
        UINaviInGame::Instance()->ShowPopupMenu();
        Scene::Find<PopupMenuInGame>()->Back_MainMenu();
        EXPECT_EQ(networks[0]->interstitials.size(), asked) << scene;
    }
}

TEST_F(Ads, TrailerCountsOnlyWhileItIsWatched) {
    Web::SetFake(Web::Fake{.hasNetwork = false});
    GoHome();
    std::optional<bool> result;
    ASSERT_TRUE(AdsManager::ShowRewardVideoAds([&](bool watched) { result = watched; }));
    world.Run(10.5f);
    const Node* screen = Scene::Find("Screen(Clone)");
    world.Tap(screen->Child("Top/Plate/Close"));
    Scene::NotifyPause(true);
    Scene::NotifyPause(false);
    world.Run(25);
    world.Tap(screen->Child("Leave/Frame/Keep"));
    EXPECT_EQ(screen->Child("Top/Plate/Time")->Get<Text>()->text, "20s");
    WatchVideo(false);
    EXPECT_EQ(result, false);
}

}   // namespace
