// The events that need more than their arguments.

#include "game/data/game_data.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/services/analytics/analytic_in_game.h"
#include "game/services/analytics/analytics_manager.h"
#include "platform/io/preferences.h"

namespace {

using Collector = AnalyticDataCollector;
// These are references, so an event reads the values as they are when it is logged, and the
// collectors must be up to date by then.
const AnalyticsCounters& counters = Collector::counters;
const LevelRecord& record = AnalyticInGame::record;

// Stage 1 is the first entry and stage 13 the last. The names also serve as preferences keys, so
// renaming one makes its checkpoint count as not yet reached.
constexpr const char* checkPoints[] = {"lv1loading", "lv1intro",    "lv1w1start", "lv1w1",      "lv1w2start",
                                       "lv1w2",      "lv1w3start",  "lv1w3",      "lv1w4start", "lv1w4",
                                       "lv1ending",  "lv1finished", "passlv1"};

// The stored session record is too long for one event.
constexpr std::string_view sessionProgressKeys[] = {
    "current_level", "current_level_hard", "current_gold", "current_gems", "current_stars",
    "session_count", "ship1_level",        "ship2_level",  "ship3_level",  "ship4_level",
    "ship5_level",   "ship6_level",        "ship7_level",  "ship8_level",  "last_event_1",
    "last_event_2",  "last_event_3",       "last_event_4", "last_event_5"};
// The keys must match those written by AnalyticDataCollector::EndSession. session_count stands in
// both lists, so the two events of one session can be matched to each other.
constexpr std::string_view sessionCounterKeys[] = {"gold_earned",
                                                   "gem_earned",
                                                   "stars_collected",
                                                   "session_count",
                                                   "duration_session",
                                                   "gold_spent",
                                                   "gems_spent",
                                                   "upgrade_times",
                                                   "view_videos_revive",
                                                   "view_videos_gacha",
                                                   "view_videos_bonus",
                                                   "view_videos_supplyshop",
                                                   "view_videos_quest",
                                                   "games_played",
                                                   "games_win",
                                                   "games_lose",
                                                   "endless_played",
                                                   "games_played_hard",
                                                   "games_played_hard_win",
                                                   "games_played_hard_lose"};

// Copies the listed keys from the stored record into one event. The array's length is deduced from
// the argument, so a list can grow without a count to adjust.
template <size_t Count>
void LogStored(std::string_view eventName, const Json& stored, const std::string_view (&keys)[Count]) {
    EventBuilder event;
    for (std::string_view key : keys) {
        // The recent events are names and are read as text, the other keys as whole numbers. A new
        // text key needs its own case here.
        if (key.starts_with("last_event_")) event.Add(key, stored[key].AsString());
        else event.Add(key, stored[key].AsInt());
    }
    event.Log(eventName);
}

int PlayedTimes(int level, bool isHard) {
    return isHard ? Save().GetHardLevelPlayedTimes(level) : Save().GetLevelPlayedTimes(level);
}

std::string_view OwnedShipName(int shipId) {
    const ShipInfo* ship = Save().GetShipInfo(shipId);
    // A ship without saved information is reported as "na", so the pointer is not followed when it
    // is null.
    return ship ? EnumName(ship->shipName) : "na";
}

// Shared by both difficulties, which differ in the event's name and in the counter behind
// played_times. levelDirectPoint must be set before the battle is logged.
void LogLevelStart(int level, bool isHard) {
    EventBuilder()
        .Add("direct_point", Collector::levelDirectPoint)
        .Add("level", level)
        .Add("played_times", PlayedTimes(level, isHard))
        .Log(isHard ? "hard_level_start" : "level_start");
}

// Takes the battle from the shared record, so EndLevel and the reward must have been recorded, and
// no new level started, before this call.
void LogLevelEnd(std::string_view result, int stars, std::string_view directPointOut, bool isHard) {
    // The ship selected at the time of the call, which also supplies the ship_level below.
    int shipId = Save().CurrentSelectedShipId();
    EventBuilder event;
    event.Add("level", record.level).Add("result", result).Add("session_count", Save().GetSessionCount());
    event.Add("ship_used", OwnedShipName(shipId));
    if (isHard) {
        event.Add("ship_used", OwnedShipName(record.shipsUsed[0]));
        event.Add("ship_used_2", OwnedShipName(record.shipsUsed[1]));
        event.Add("ship_used_3", OwnedShipName(record.shipsUsed[2]));
    }
    // Sent as text, like the rewards below, while durations and boosters are sent as numbers.
    // Changing one changes the type of a reported parameter.
    event.Add("ship_level", std::to_string(Save().GetShipLevel(shipId)));
    if (isHard) event.Add("drone_used_1", record.droneUsed1).Add("drone_used_2", record.droneUsed2);
    // The array has four places that start at 0, so a battle with two deaths leaves the last two
    // at 0.
    event.AddNumbered("death_point_", record.deathPoints);
    event.Add("reward_gold", std::to_string(record.reward_gold)).Add("reward_gems", std::to_string(record.reward_gem));
    if (!isHard) event.Add("reward_gold_drop", std::to_string(record.reward_gold_drop));
    event.Add("duration", record.duration).Add("booster_shield", record.booster_shield);
    event.Add("booster_gunupgrade", record.booster_gunupgrade).Add("booster_overload", record.booster_overload);
    // Stars, the video bonus, the gold drop and the way out are reported for normal levels alone.
    if (!isHard) event.Add("stars_rating", stars).Add("view_ads_bonus", record.view_ads_bonus);
    event.Add("revive_ads", record.revive_ads).Add("revive_gem", record.revive_gem);
    event.Add("revive_times", record.revive_times).Add("played_times", PlayedTimes(record.level, isHard));
    if (!isHard) event.Add("direct_point_out", directPointOut);
    event.Log(isHard ? "hard_level_end" : "level_end");
}

}   // namespace

// Sessions

void AnalyticsManager::SessionStart() {
    EventBuilder().MaxLevels().Balances().ShipLevels().DroneLevels().Log("start_session");
}

// Takes the record that EndSession stored and sends it as two events, progress first and counters
// second.
void AnalyticsManager::SessionEnd(const Json& stored) {
    LogStored("end_session_1", stored, sessionProgressKeys);
    LogStored("end_session_2", stored, sessionCounterKeys);
}

// Day 7 gives the event retent_7, so each day has a name of its own.
void AnalyticsManager::Retent(int day) { LogEvent("retent_" + std::to_string(day)); }

void AnalyticsManager::SetCheckPoint(int stage) {
    // Stages outside 1 to 13 are ignored, which keeps the index below within the array.
    if (stage < 1 || stage > std::ssize(checkPoints)) return;
    const char* name = checkPoints[stage - 1];
    // Each checkpoint is set once and then remembered in the preferences. Order is not checked:
    // stage 2 arriving for the first time after stage 5 would still replace the property.
    if (Preferences::Has(name)) return;
    SetUserProperty("checkPoint", name);
    Preferences::Set(name, 1);
}

// Battles

void AnalyticsManager::LevelStart(int level) { LogLevelStart(level, false); }
void AnalyticsManager::HardLevelStart(int level) { LogLevelStart(level, true); }

void AnalyticsManager::LevelEnd(Name result, int stars, Name directPointOut) {
    LogLevelEnd(result, stars, directPointOut, false);
}

// The stars and the way out are accepted to match LevelEnd, but the hard event contains neither.
void AnalyticsManager::HardLevelEnd(Name result, int stars, Name directPointOut) {
    LogLevelEnd(result, stars, directPointOut, true);
}

// The level argument decides the event's name and played_times, while duration, deaths and level
// type come from the shared record, so both must describe the same battle.
void AnalyticsManager::CustomLevelEnd(int level, Name result, int revives, bool isHard) {
    EventBuilder event;
    event.Add("result", result).Add("played_times", PlayedTimes(level, isHard)).Add("duration", record.duration);
    event.AddNumbered("death_point_", record.deathPoints).Add("revive", revives);
    // The type was set by StartLevel from the level number. Level 16 therefore adds the boss time
    // and the deaths per phase, level 12 the miniboss time, and level 5 neither.
    if (record.levelType == LevelRecord::Type::Boss) {
        event.Add("duration_boss", record.boss_duration).AddNumbered("die_at_phase_", record.bossDeadPhases);
    }
    if (record.levelType == LevelRecord::Type::MiniBoss) event.Add("duration_miniboss", record.miniboss_duration);
    // The level is part of the name: hard level 12 is logged as hard_level_12.
    event.Log((isHard ? "hard_level_" : "level_") + std::to_string(level));
}

void AnalyticsManager::EndlessEnter(int currentPlayableLevel) {
    EventBuilder()
        .Balances()
        .Add("current_level", currentPlayableLevel)
        .Add("last_game", Save().LastPlayedLevel())
        .Add("max_level", Save().GetMaxLevel())
        .Log("endless_enter");
}

void AnalyticsManager::EndlessPlay(Name itemUsed, Name shipName) {
    EventBuilder()
        .Add("item_used", itemUsed)
        .Add("ship_used", shipName)
        .Add("direct_point", Collector::endlessDirectPoint)
        .Log("endless_play");
}

void AnalyticsManager::EndlessEnd() {
    // Complete once the collector's EndlessEnd and RewardEndless have run. Before that, duration
    // and rewards are still 0 and the dead wave equals the start wave.
    const auto& run = counters.endless;
    EventBuilder()
        .Add("wave_passed", run.wavesPassed)
        .Add("enemy_killed", run.enemiesKilled)
        .Add("reward_gold", run.rewardGold)
        .Add("reward_gems", run.rewardGems)
        .Add("reward_piece", run.rewardPieces)
        .Add("start_point", run.startWave)
        .Add("dead_point", run.deadWave)
        .Add("duration", run.time.duration)
        .Log("endless_end");
}

void AnalyticsManager::TestShip(int shipId) {
    // Ship ids start at 0 but the reported names at 1, so id 0 becomes ship1.
    LogEvent("test_ship", {{"ship_type", "ship" + std::to_string(shipId + 1)}});
}

void AnalyticsManager::TestDrone(Name droneName) {
    // Drones share the event with ships and are told apart by the prefix in ship_type.
    LogEvent("test_ship", {{"ship_type", "drone_" + std::string(droneName)}});
}

// Economy

void AnalyticsManager::SpentXGold(int thousands) { LogEvent("spent_" + std::to_string(thousands) + "k_golds"); }
// Called through the gem milestones with their number: 20 gives spent_20_crystals.
void AnalyticsManager::SpentXCrystals(int crystals) { LogEvent("spent_" + std::to_string(crystals) + "_crystals"); }
// Called through the box milestones, so open_5_gacha marks a running total of boxes and not one
// opening of five.
void AnalyticsManager::OpenGacha(int boxes) { LogEvent("open_" + std::to_string(boxes) + "_gacha"); }

// Screens

void AnalyticsManager::UpgradeEnter() {
    // AddSaved is handed the getter rather than a value, which leaves reading the save to the
    // builder.
    EventBuilder()
        .Add("direct_point", Collector::upgradeDirectPoint)
        .AddSaved("current_level", &DataKeeper::GetMaxLevel)
        .Balances()
        .ShipLevels()
        .AddSaved("last_game", &DataKeeper::LastPlayedLevel)
        .DroneLevels()
        .Log("upgrade_enter");
}

void AnalyticsManager::UpgradeExit() {
    // The visit's duration is set by the collector's UpgradeExit, which has to be called before
    // this event.
    const auto& visit = counters.hangar;
    EventBuilder()
        .Balances()
        .ShipLevels()
        .DroneLevels()
        .Add("upgrade_times", visit.upgrades)
        .Add("pilot_learned_times", visit.trainingsLearned)
        .Add("gold_spent", visit.goldSpent)
        .Add("piece_spent", visit.piecesSpent)
        .Add("duration", visit.time.duration)
        .Log("upgrade_exit");
}

void AnalyticsManager::PilotLearn(Name pilotType) {
    LogEvent("pilot_learned", {{"pilot_card_used", 1}, {"pilot_type", pilotType}});
    // Goes through Collector because the local counters reference is const. UpgradeExit reports
    // the sum as pilot_learned_times, and the next UpgradeEnter of the collector clears it.
    ++Collector::counters.hangar.trainingsLearned;
}

void AnalyticsManager::EnterMap() { EventBuilder().Add("direct_point", Collector::mapDirectPoint).Log("map_enter"); }
void AnalyticsManager::ExitMap() { LogEvent("map_exit", {{"gold_spent", counters.map.goldSpent}}); }

void AnalyticsManager::EnterHome() {
    // The collector's EnterHome has to run first, since it derives homeDirectPoint from the last
    // tab.
    EventBuilder().Add("direct_point", Collector::homeDirectPoint).Progress().Log("home_enter");
}

void AnalyticsManager::ExitHome(DirectPoint directPointOut) {
    // Swipes and duration belong to the visit just ended, so the collector's ExitHome comes before
    // this.
    EventBuilder()
        .Add("direct_point_out", directPointOut)
        .Add("swipe_ship_count", counters.home.swipes)
        .Add("duration", counters.home.time.duration)
        .Log("home_exit");
}

void AnalyticsManager::ClaimedAchievement(Name title, int amount) {
    // The title appears in the event's name and again as the source, so a title x is logged as
    // ach_x_claimed.
    LogEvent("ach_" + std::string(title) + "_claimed", {{"source", title}, {"amount", amount}});
}

void AnalyticsManager::QuestExit(DirectPoint directPointOut) {
    // Finished quests are counted when their reward is claimed, in gold or in gems, not when the
    // goal is met.
    const auto& visit = counters.quests;
    EventBuilder()
        .Add("direct_point_out", directPointOut)
        .Add("gold_claimed", visit.goldClaimed)
        .Add("gem_claimed", visit.gemsClaimed)
        .Add("daily_quest_finished", visit.dailyFinished)
        .Add("weekly_quest_finished", visit.weeklyFinished)
        .Add("duration", visit.time.duration)
        .Log("quest_exit");
}

void AnalyticsManager::GachaEnter() {
    // The way in is fixed as home, unlike the other screens, which report a stored or passed
    // direct point.
    EventBuilder().Add("direct_point", DirectPoint::home).Progress().Log("gacha_enter");
}

void AnalyticsManager::GachaExit(DirectPoint directPointOut) {
    // lootbox_opened counts boxes, while the free, video and gem figures count openings: one paid
    // opening of five gives 5 and 1. The last two parameters are session totals, so they include
    // openings from earlier visits.
    const auto& visit = counters.gacha;
    EventBuilder()
        .Add("direct_point_out", directPointOut)
        .Add("lootbox_opened", visit.boxesOpened)
        .Add("gems_spent", visit.gemsSpent)
        .Add("lootbox_free", visit.freeOpenings)
        .Add("lootbox_videoads", visit.videoOpenings)
        .Add("lootbox_gemcost", visit.paidOpenings)
        .Add("normal_item_get", visit.normalItems)
        .Add("rare_item_get", visit.rareItems)
        .Add("epic_item_get", visit.epicItems)
        .Add("gold_get", visit.gold)
        .Add("gem_get", visit.gems)
        .Add("duration", visit.time.duration)
        .Add("open_x1_box", counters.session.singleOpenings)
        .Add("open_x5_box", counters.session.fiveOpenings)
        .Log("gacha_exit");
}

// Shops and offers

void AnalyticsManager::EnterShop(DirectPoint directPoint) {
    EventBuilder()
        .Add("direct_point", directPoint)
        .Progress()
        .AddSaved("last_game_played_times", &DataKeeper::LastPlayedLevelTotalPlayTimes)
        .RecentEvents(9)
        .Log("shop_enter");
}

void AnalyticsManager::ExitShop() {
    // The collector's ExitShop must have filled in the exit balances, or the differences below are
    // taken from 0.
    const auto& visit = counters.shop;
    // The increases are net and can be negative: entering with 100 gems and leaving with 40
    // reports -60, whatever was bought in between.
    EventBuilder()
        .Balances()
        .Add("gold_increased", visit.goldAtExit - visit.goldAtEntry)
        .Add("gems_increased", visit.gemsAtExit - visit.gemsAtEntry)
        .Add("duration", visit.time.duration)
        .Add("selected_product", visit.selected)
        .Add("purchased_product", visit.purchased)
        .Add("canceled_product", visit.cancelled)
        .Log("shop_exit");
}

void AnalyticsManager::InAppPurchase(Name productId) {
    EventBuilder().Add("product_id", productId).Application().PurchaseHistory(productId).Log("custom_in_app_purchase");
}

void AnalyticsManager::InAppSelect(Name productId, Name completion) {
    EventBuilder()
        .Add("product_id", productId)
        .Application()
        .Add("completion", completion)
        .PurchaseHistory(productId)
        .Log("in_app_select");
}

void AnalyticsManager::SupplyShopPurchase(Name productId, int gemCost, int goldCost) {
    // Both costs are sent, so a product paid in one currency is told apart by the 0 passed for the
    // other.
    EventBuilder()
        .Add("product_id", productId)
        .Application()
        .Add("gem_cost", gemCost)
        .Add("gold_cost", goldCost)
        .Log("supply_shop_purchase");
}

void AnalyticsManager::ShowOfferDirectPoint(const std::string& offerId, Name screen) {
    // The offer is part of the name, and ShowOfferLastGame logs under the same name. The
    // parameter, direct_point or lastGame, tells the two apart.
    LogEvent("show_offer_" + offerId, {{"direct_point", screen}});
}

void AnalyticsManager::ShowOfferDirectPointClickBuy(const std::string& offerId, Name screen) {
    // Adding the suffix to the id reuses the method above: offer x is logged as
    // show_offer_x_clickbuy.
    ShowOfferDirectPoint(offerId + "_clickbuy", screen);
}

void AnalyticsManager::ShowOfferLastGame(const std::string& offerId, int level) {
    LogEvent("show_offer_" + offerId, {{"lastGame", level}});
}

void AnalyticsManager::ShowOfferLastGameClickBuy(const std::string& offerId, int level) {
    ShowOfferLastGame(offerId + "_clickbuy", level);
}
