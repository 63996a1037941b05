/*
 * Adds up what the game reports in one shared set of static counters and passes currency changes
 * on to AnalyticsManager as they happen. Entering a screen or starting an endless run replaces its
 * group of counters, and leaving it fixes the duration, so the counts in between belong to that
 * visit alone. Spending also advances the milestones, whose counts live in the preferences and so
 * outlast the session. EndSession turns the session group into a record stored in the game data.
 */
#include "game/services/analytics/analytic_data_collector.h"

#include "game/data/game_data.h"
#include "game/services/analytics/analytic_in_game.h"
#include "game/services/analytics/analytics_manager.h"
#include "platform/io/preferences.h"

namespace {

// A lifetime counter in the preferences that logs an event each time it passes its step.
struct Milestone {
    const char* key;
    // Both the threshold and the amount taken off the stored count when it is reached.
    int step;
    void (*log)(int number);
    int number;   // in the event's name
};
// Each entry has its own key and sees the full amount. From zero, spending 12,000 gold logs the
// first entry and leaves 2,000 under its key, while the second just holds 12,000.
constexpr Milestone goldMilestones[] = {
    {"spent10kgoldcount", 10'000, AnalyticsManager::SpentXGold, 10},
    {"spent30kgoldcount", 30'000, AnalyticsManager::SpentXGold, 30},
};
constexpr Milestone gemMilestones[] = {
    {"spent20crystalcount", 20, AnalyticsManager::SpentXCrystals, 20},
    {"spent50crystalcount", 50, AnalyticsManager::SpentXCrystals, 50},
};
constexpr Milestone boxMilestones[] = {
    {"open5gachacount", 5, AnalyticsManager::OpenGacha, 5},
    {"open10gachacount", 10, AnalyticsManager::OpenGacha, 10},
    {"open50gachacount", 50, AnalyticsManager::OpenGacha, 50},
};

// By ViewVideoSource.
constexpr const char* videoKeys[] = {"view_videos_revive", "view_videos_gacha", "view_videos_bonus",
                                     "view_videos_supplyshop", "view_videos_quest"};

// One step at most per call; the excess carries over.
void Count(const Milestone& milestone, int amount) {
    // With a step of 20, a stored 15 and an amount of 30, the count is 45: one event is logged and
    // 25 is stored. The next call, even with an amount of 1, reaches 26, logs again and stores 6.
    int count = Preferences::Get(milestone.key, 0) + amount;
    bool isReached = count >= milestone.step;
    Preferences::Set(milestone.key, isReached ? count - milestone.step : count);
    if (isReached) milestone.log(milestone.number);
}

// Touches just the hangar visit. Session totals, milestones and the spending event belong to
// SpentGold and SpentGem.
void AddHangarCost(int gold, int gems, int pieces) {
    AnalyticsCounters::Hangar& visit = AnalyticDataCollector::counters.hangar;
    visit.goldSpent += gold;
    visit.gemsSpent += gems;
    visit.piecesSpent += pieces;
}

}   // namespace

// Sessions

void AnalyticDataCollector::StartNewSession() {
    // Replaces the whole structure, so the screen and endless groups fall back to their defaults
    // along with the session, whose time starts now.
    counters = {.session = {VisitTime::Begin()}};
    AnalyticInGame::record = {};
    // The direct points and tabs are separate statics outside counters, so they need their own
    // reset.
    levelDirectPoint = endlessDirectPoint = upgradeDirectPoint = mapDirectPoint = homeDirectPoint = DirectPoint::map;
    lastTab = nextTab = TAB_TYPE::TAB_PLAY;
}

void AnalyticDataCollector::EndSession() {
    AnalyticsCounters::Session& session = counters.session;
    session.time.End();
    const DataKeeper* save = LoadedSave();
    // Without a loaded save the duration is set but no record is stored.
    if (!save) return;
    EventBuilder record;
    // AnalyticsManager::SessionEnd reads these values back by key, so a key renamed here must also
    // be renamed in its lists.
    record.MaxLevels().Balances().Add("current_stars", save->TotalStar()).Add("session_count", save->GetSessionCount());
    record.ShipLevels().RecentEvents(5);
    record.Add("gold_earned", session.goldEarned).Add("gem_earned", session.gemsEarned);
    record.Add("stars_collected", session.stars).Add("duration_session", session.time.duration);
    record.Add("gold_spent", session.goldSpent).Add("gems_spent", session.gemsSpent);
    record.Add("upgrade_times", session.upgrades);
    // The index is the ViewVideoSource value, so videoKeys needs an entry for each element of
    // videos, in the same order.
    for (size_t source = 0; source < session.videos.size(); ++source)
        record.Add(videoKeys[source], session.videos[source]);
    record.Add("games_played", session.campaign.played).Add("games_win", session.campaign.won);
    record.Add("games_lose", session.campaign.lost).Add("endless_played", session.endlessPlayed);
    record.Add("games_played_hard", session.hard.played).Add("games_played_hard_win", session.hard.won);
    record.Add("games_played_hard_lose", session.hard.lost);
    GameData::Instance()->AddValue("sessionenddata", record.ToObject());
}

// Currencies

void AnalyticDataCollector::EarnGold(Earn_gold source, int amount) {
    // Lets callers pass rewards without checking them: a level that gave no gold adds nothing and
    // logs no event.
    if (amount <= 0) return;
    counters.session.goldEarned += amount;
    AnalyticsManager::EarnGold(source, amount);
}

void AnalyticDataCollector::EarnGem(Earn_crystal source, int amount) {
    if (amount <= 0) return;
    counters.session.gemsEarned += amount;
    AnalyticsManager::EarnCrystal(source, amount);
}

void AnalyticDataCollector::SpentGold(Spent_gold purpose, int amount) {
    if (amount <= 0) return;
    counters.session.goldSpent += amount;
    // Counts purchases, whatever their size, next to the sum above.
    ++counters.session.goldSpendings;
    for (const Milestone& milestone : goldMilestones) Count(milestone, amount);
    AnalyticsManager::SpendGold(purpose, amount);
}

void AnalyticDataCollector::SpentGem(Spent_crystal purpose, int amount) {
    if (amount <= 0) return;
    counters.session.gemsSpent += amount;
    ++counters.session.gemSpendings;
    for (const Milestone& milestone : gemMilestones) Count(milestone, amount);
    AnalyticsManager::SpendCrystal(purpose, amount);
}

// Battles

void AnalyticDataCollector::PlayNewGame(PlayMode mode) {
    // Boss battles have no counter, so that mode changes nothing here.
    if (mode == PlayMode::campaign) ++counters.session.campaign.played;
    if (mode == PlayMode::hardmode) ++counters.session.hard.played;
    if (mode == PlayMode::endless) ++counters.session.endlessPlayed;
}

void AnalyticDataCollector::LevelStart(int level) { AnalyticInGame::StartLevel(level); }
void AnalyticDataCollector::LevelEnd() { AnalyticInGame::EndLevel(); }

void AnalyticDataCollector::EndCampaign(bool isWon, int goldCollected, int goldRewarded, int gemsRewarded, int stars,
                                        bool isHard) {
    AnalyticsCounters::Session& session = counters.session;
    AnalyticsCounters::Games& games = isHard ? session.hard : session.campaign;
    ++(isWon ? games.won : games.lost);
    // These totals keep the level's sources apart, while the EarnGold calls below add both to
    // goldEarned. A reward of 300 with 50 collected raises goldEarned by 350 and logs two events.
    session.goldRewarded += goldRewarded;
    session.goldCollected += goldCollected;
    session.gemsRewarded += gemsRewarded;
    session.stars += stars;
    EarnGold(Earn_gold::campaign, goldRewarded);
    EarnGold(Earn_gold::campaign, goldCollected);
    EarnGem(Earn_crystal::campaign, gemsRewarded);
}

void AnalyticDataCollector::EndlessPlay(int startWave) {
    // An endless run does not pass through LevelStart here, so the previous battle's record is
    // cleared by hand.
    AnalyticInGame::record = {};
    // The dead wave begins at the start wave, so the two are equal until EndlessEnd sets the real
    // one.
    counters.endless = {.time = VisitTime::Begin(), .startWave = startWave, .deadWave = startWave};
}

void AnalyticDataCollector::EndlessEnd(int deadWave) {
    counters.endless.deadWave = deadWave;
    counters.endless.time.End();
}

void AnalyticDataCollector::RewardEndless(int gold, int gems, int pieces) {
    // Assigned, not added: a second call replaces the run's rewards, though EarnGold and EarnGem
    // would count both calls in the session. Pieces have no session total or event.
    counters.endless.rewardGold = gold;
    counters.endless.rewardGems = gems;
    counters.endless.rewardPieces = pieces;
    EarnGold(Earn_gold::endless, gold);
    EarnGem(Earn_crystal::endless, gems);
}

// Screens

DirectPoint AnalyticDataCollector::GetTabDirectpoint(TAB_TYPE tab) {
    switch (tab) {
        case TAB_TYPE::TAB_PLAY: return DirectPoint::nav_play;
        case TAB_TYPE::TAB_UPGRADE: return DirectPoint::nav_upgrade;
        case TAB_TYPE::TAB_QUEST: return DirectPoint::nav_quest;
        case TAB_TYPE::TAB_GACHA: return DirectPoint::nav_gacha;
        case TAB_TYPE::TAB_SHOP: return DirectPoint::nav_shop;
        default: return DirectPoint::home;
    }
}

void AnalyticDataCollector::UpgradeShip(int gold, int gems) {
    ++counters.session.upgrades;
    ++counters.hangar.upgrades;
    AddHangarCost(gold, gems, 0);
    SpentGold(Spent_gold::upgrade, gold);
}

void AnalyticDataCollector::UnlockShip(int gold, int gems, int pieces) {
    ++counters.hangar.unlocks;
    AddHangarCost(gold, gems, pieces);
}

void AnalyticDataCollector::EvolveShip(int gold, int gems, int pieces) {
    ++counters.hangar.evolves;
    AddHangarCost(gold, gems, pieces);
}

void AnalyticDataCollector::EnterShop() {
    // Needs a loaded save, because the balances are read at once. ExitShop compares against them.
    counters.shop = {
        .time = VisitTime::Begin(), .goldAtEntry = LoadedSave()->Gold(), .gemsAtEntry = LoadedSave()->Crystal()};
}

void AnalyticDataCollector::ExitShop() {
    AnalyticsCounters::Shop& visit = counters.shop;
    const DataKeeper* save = LoadedSave();
    visit.time.End();
    // If the save is gone by now, the entry balance stands in, so the visit reports an increase of
    // 0.
    visit.goldAtExit = save ? save->Gold() : visit.goldAtEntry;
    visit.gemsAtExit = save ? save->Crystal() : visit.gemsAtEntry;
}

void AnalyticDataCollector::EnterHome() {
    counters.home = {VisitTime::Begin()};
    // Derived from the tab just left, so lastTab must be up to date before this call.
    homeDirectPoint = GetTabDirectpoint(lastTab);
}

void AnalyticDataCollector::ClaimGoldQuest(bool isDaily, int gold) {
    ++(isDaily ? counters.quests.dailyFinished : counters.quests.weeklyFinished);
    counters.quests.goldClaimed += gold;
}

void AnalyticDataCollector::ClaimGemQuest(bool isDaily, int gems) {
    ++(isDaily ? counters.quests.dailyFinished : counters.quests.weeklyFinished);
    counters.quests.gemsClaimed += gems;
}

void AnalyticDataCollector::OpenlootBox(int gems, int boxCount, bool isFree, bool isAds) {
    AnalyticsCounters::Gacha& visit = counters.gacha;
    visit.boxesOpened += boxCount;
    visit.gemsSpent += gems;
    // Counts the opening once, however many boxes it holds. Free takes precedence over video when
    // both flags are set.
    ++(isFree ? visit.freeOpenings : isAds ? visit.videoOpenings : visit.paidOpenings);
    // Other box counts still reach the visit's totals and the milestones, but log no opening event
    // and no gem spending.
    if (boxCount == 5) {
        ++counters.session.fiveOpenings;
        AnalyticsManager::OpenX5Gacha();
        if (!isAds) SpentGem(Spent_crystal::gacha_x5, gems);
    } else if (boxCount == 1) {
        ++counters.session.singleOpenings;
        AnalyticsManager::OpenX1Gacha();
        if (!isAds) SpentGem(Spent_crystal::gacha_x1, gems);
    }
    for (const Milestone& milestone : boxMilestones) Count(milestone, boxCount);
}

void AnalyticDataCollector::GachaGetItem(int normalItems, int rareItems, int epicItems, int gold, int gems) {
    AnalyticsCounters::Gacha& visit = counters.gacha;
    visit.normalItems += normalItems;
    visit.rareItems += rareItems;
    visit.epicItems += epicItems;
    visit.gold += gold;
    visit.gems += gems;
    // What a box contains counts as earned in the session too, beside the visit's own figures
    // above.
    EarnGold(Earn_gold::gacha, gold);
    EarnGem(Earn_crystal::gacha, gems);
}
