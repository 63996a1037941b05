#pragma once

#include "game/data/names.h"
#include "game/services/analytics/analytics_names.h"
#include "game/services/analytics/event_builder.h"

// The catalogue of analytics events and the only way to the sink. Logging never fails and never waits.
//
// An event that only carries its arguments is a row, called like a function: AnalyticsManager::ShowAdsRevive(level).
// The others read the save, the counters or the battle's record; they are in analytics_events.cpp.
class AnalyticsManager {
    using Name = std::string_view;
    static constexpr auto application = &EventBuilder::Application, progress = &EventBuilder::Progress;

public:
    // Call once per launch: forgets the recent events and opens the device's sink.
    static void Init();
    // Forgets the device's sink, as a restart does. For tests.
    static void Reset();
    // Sends events to `sink` instead of keeping them on the device. Null switches back.
    static void SetSink(AnalyticsSink* sink);
    static DeviceAnalyticsSink* DeviceSink();   // null before Init
    static void Flush();

    static void LogEvent(Name eventName, AnalyticsParameters parameters = {});
    static void SetUserProperty(const std::string& name, const std::string& value);
    // 0 is the newest of the last ten events. Returns "null" if there is no such event.
    static std::string GetRecentEventName(int index);
    // Time of the first launch on this device.
    static int firstOpenTime();

    // Sessions
    static void SessionStart();
    static void SessionEnd(const Json& record);   // for the previous run
    static void Retent(int day);
    static void SetCheckPoint(int stage);   // 1 to 13, in the first level; each is reported once per install

    // Battles. `result` is "win", "lose" or "exit"; `directPointOut` is "levelmap" or "ingame".
    static void LevelStart(int level);
    static void HardLevelStart(int level);
    static void LevelEnd(Name result, int stars, Name directPointOut);
    static void HardLevelEnd(Name result, int stars, Name directPointOut);
    static void CustomLevelEnd(int level, Name result, int revives, bool isHard);
    static void EndlessEnter(int currentPlayableLevel);
    static void EndlessPlay(Name itemUsed, Name shipName);
    static void EndlessEnd();
    static void TestShip(int shipId);
    static void TestDrone(Name droneName);

    // Economy. AnalyticDataCollector's versions also add to the session's totals.
    static constexpr EventRow<Earn_gold, int> EarnGold{"earn_gold", {"source", "amount"}};
    static constexpr EventRow<Earn_crystal, int> EarnCrystal{"earn_crystal", {"source", "amount"}};
    static constexpr EventRow<Spent_gold, int> SpendGold{"spend_gold", {"source", "amount"}};
    static constexpr EventRow<Spent_crystal, int> SpendCrystal{"spend_crystal", {"source", "amount"}};
    static constexpr EventRow<> OpenX1Gacha{"gacha_open_x1"};
    static constexpr EventRow<> OpenX5Gacha{"gacha_open_x5"};
    static void SpentXGold(int thousands);
    static void SpentXCrystals(int crystals);
    static void OpenGacha(int boxes);

    // The hangar. `notEnough` names what the player lacked, or is empty.
    static void UpgradeEnter();
    static void UpgradeExit();
    static constexpr EventRow<Name, int> ViewShip{"view_ship", {"ship_type", "duration"}};
    static constexpr EventRow<Name, int, int, int, int, Name> UpgradeShip{
        "upgrade_ship", {"ship_type", "gold_used", "gem_used", "level_before", "level_after", "not_enough"}};
    static constexpr EventRow<DRONE_NAME, int, int, int, Name> UpgradeDrone{
        "upgrade_drone", {"drone_type", "gold_used", "level_before", "level_after", "not_enough"}};
    static constexpr EventRow<Name, Name> UnlockShip{"unlock_ship", {"ship_type", "direct_point"}};
    static constexpr EventRow<Name, Name> EvolveShip{"evolve_ship", {"ship_type", "rank_type"}};
    static void PilotLearn(Name pilotType);

    // Other screens. Call the collector's method of the same name first.
    static void EnterMap();
    static void ExitMap();
    static void EnterHome();
    static void ExitHome(DirectPoint directPointOut);
    static constexpr EventRow<DirectPoint> QuestEnter{"quest_enter", {"direct_point"}, progress};
    static constexpr EventRow<Name, int, int> QuestClaimed{"quest_claimed",
                                                           {"quest_name", "gold_claimed", "gem_claimed"}};
    static void ClaimedAchievement(Name title, int amount);
    static void QuestExit(DirectPoint directPointOut);
    static void GachaEnter();
    static void GachaExit(DirectPoint directPointOut);
    static constexpr EventRow<> SettingExit{"setting_exit"};
    static constexpr EventRow<> ProfileExit{"profile_exit"};
    static constexpr EventRow<int> DailyGiftExit{"daily_gift_exit", {"days"}};

    // The shop. `completion` is "success", "cancel" or "fail".
    static void EnterShop(DirectPoint directPoint);
    static void ExitShop();
    static void InAppPurchase(Name productId);
    static void InAppSelect(Name productId, Name completion);

    // The supply shop
    static void SupplyShopPurchase(Name productId, int gemCost, int goldCost);
    static constexpr EventRow<Name, int> PurchaseSupplyShop{"purchase_supply_shop", {"source", "amount"}};
    static constexpr EventRow<Name, int> PurchaseSupplyShopSuccess{"purchase_supply_shop_success",
                                                                   {"source", "amount"}};
    static constexpr EventRow<Name> SupplyShopPurchaseByAds{
        "supply_shop_purchase_by_video_ads", {"product_id"}, application};
    static constexpr EventRow<> SupplyShopShowAds{"show_ads_supplyshop", {}, application};
    static constexpr EventRow<> SupplyShopShowAdsClick{"show_ads_supplyshop_click", {}, application};
    static constexpr EventRow<> ShowAdsSupplyShopClickComplete{"show_ads_supplyshop_click_complete", {}, application};
    static constexpr EventRow<> ResetSupplyShopOnClick{"reset_supplyshop_click", {}, application};
    static constexpr EventRow<> ResetSupplyShopOnClickComplete{"reset_supplyshop_clickcomplete", {}, application};
    static constexpr EventRow<> SupplyShopShowButtonOffer{"show_button_supply_offer", {}, application};
    static constexpr EventRow<> SupplyShopShowButtonOfferClick{"show_button_supply_offer_click", {}, application};

    // Rewarded videos: offered, requested, watched to the end.
    static constexpr EventRow<int> ShowAdsRevive{"showAdsRevive", {"level"}};
    static constexpr EventRow<int> ShowAdsReviveClick{"showAdsReviveClick", {"level"}};
    static constexpr EventRow<> ShowAdsReviveClickComplete{"show_ads_revive_click_complete", {}, application};
    static constexpr EventRow<int> ShowAdsBonus{"showAdsBonus", {"level"}};
    static constexpr EventRow<int> ShowAdsBonusClick{"showAdsBonusClick", {"level"}};
    static constexpr EventRow<> ShowAdsBonusClickComplete{"show_ads_bonus_click_complete", {}, application};
    static constexpr EventRow<int> ShowAdsBooster{"show_ads_booster", {"level"}};
    static constexpr EventRow<int> ShowAdsBoosterClick{"show_ads_booster_click", {"level"}};
    static constexpr EventRow<> ShowAdsBoosterClickComplete{"show_ads_booster_click_complete", {}, application};
    static constexpr EventRow<> ShowAdsQuest{"showAdsQuest"};
    static constexpr EventRow<> ShowAdsQuestClick{"showAdsQuestClick"};
    static constexpr EventRow<> ShowAdsQuestClickComplete{"show_ads_quest_click_complete", {}, application};
    static constexpr EventRow<> ShowAdsGacha{"show_ads_gacha"};
    static constexpr EventRow<> ShowAdsGachaClick{"show_ads_gacha_click"};
    static constexpr EventRow<> ShowAdsGachaClickComplete{"show_ads_gacha_click_complete", {}, application};
    static constexpr EventRow<> AdRewardClick{"ad_reward_click"};
    static constexpr EventRow<> AdRewardFinish{"ad_reward_finish"};
    static constexpr EventRow<> FakeAdClick{"fake_ad_click"};
    static constexpr EventRow<> FakeAdFinish{"fake_ad_finish"};

    // Offers
    static constexpr EventRow<Name> ShowButtonOffer{"show_button_offer", {"offer_id"}};
    static constexpr EventRow<Name> ShowButtonOfferClick{"show_button_offer_click", {"offer_id"}};
    static void ShowOfferDirectPoint(const std::string& offerId, Name screen);
    static void ShowOfferDirectPointClickBuy(const std::string& offerId, Name screen);
    static void ShowOfferLastGame(const std::string& offerId, int level);
    static void ShowOfferLastGameClickBuy(const std::string& offerId, int level);
};
