/*
 * Lets the game report what happens through static calls that add to shared static state, so no
 * instance is needed. Entering a screen resets its group and notes the start time; leaving
 * computes the duration from that start, so the two calls must come in this order. The group stays
 * filled after the exit, which is when the exit events of AnalyticsManager read it. Simple
 * increments are inline, while calls that log events or read the save are defined in the source
 * file.
 */
#pragma once

#include "game/data/tab_type.h"
#include "game/services/analytics/analytics_counters.h"
#include "game/services/analytics/analytics_names.h"

enum class PlayMode { campaign, endless, boss, hardmode };
// The values index the session's videos array and the list of video keys, so a new source needs a
// place in both, at the same position.
enum class ViewVideoSource { Revive, Gacha, Bonus, SupplyShop, Quest };

// Accumulates statistics that span several events: per install, session, run and screen. AnalyticsManager reports them.
class AnalyticDataCollector {
public:
    // Once per launch; resets everything but the lifetime counters.
    static void StartNewSession();
    // Stores the session's record in the user-data tree, to be reported by the next launch. Counting goes on.
    static void EndSession();

    // These also log the event. Amounts of 0 or less are ignored.
    static void EarnGold(Earn_gold source, int amount);
    static void EarnGem(Earn_crystal source, int amount);
    static void SpentGold(Spent_gold purpose, int amount);
    static void SpentGem(Spent_crystal purpose, int amount);
    // at() throws std::out_of_range for a source beyond the array instead of writing past its end.
    static void WatchVideo(ViewVideoSource source) { ++counters.session.videos.at(static_cast<size_t>(source)); }

    static void PlayNewGame(PlayMode mode);
    static void LevelStart(int level);
    static void LevelEnd();
    static void EndCampaign(bool isWon, int goldCollected, int goldRewarded, int gemsRewarded, int stars, bool isHard);

    // Resets the run, so it must come before the waves, kills and rewards that are to count for
    // it.
    static void EndlessPlay(int startWave);
    static void EndlessWavePass() { ++counters.endless.wavesPassed; }
    static void EndlessEnemyKill() { ++counters.endless.enemiesKilled; }
    static void EndlessEnd(int deadWave);
    static void RewardEndless(int gold, int gems, int pieces);

    static DirectPoint GetTabDirectpoint(TAB_TYPE tab);

    // Naming the time alone puts the other fields back to their defaults, which is what resets the
    // visit.
    static void UpgradeEnter() { counters.hangar = {VisitTime::Begin()}; }
    static void UpgradeExit() { counters.hangar.time.End(); }
    static void UpgradeShip(int gold, int gems);
    static void UnlockShip(int gold, int gems, int pieces);
    static void EvolveShip(int gold, int gems, int pieces);
    static void StartViewShip() { counters.shipView = VisitTime::Begin(); }
    // Measures up to the moment of the call and changes nothing, so it can be asked repeatedly
    // during one view.
    static int GetViewShipDuration() { return Clock::Seconds() - counters.shipView.start; }

    static void EnterMap() { counters.map = {VisitTime::Begin()}; }
    static void ExitMap() { counters.map.time.End(); }
    static void PickLevel() { ++counters.map.levelPicks; }
    static void HitClose() { ++counters.map.popupCloses; }
    static void PickModeEndless() { ++counters.map.endlessPicks; }
    static void PickModeBoss() { ++counters.map.bossPicks; }
    static void PickModeEvent() { ++counters.map.eventPicks; }

    static void EnterShop();
    static void ExitShop();
    // A product selected twice is listed twice: choosing a, b and a gives "a,b,a,".
    static void SelectProduct(const std::string& productId) { counters.shop.selected += productId + ","; }
    static void CancelProduct(const std::string& productId) { counters.shop.cancelled += productId + ","; }

    static void EnterHome();
    static void ExitHome() { counters.home.time.End(); }
    static void HomeSwipe() { ++counters.home.swipes; }

    static void QuestEnter() { counters.quests = {VisitTime::Begin()}; }
    static void QuestExit() { counters.quests.time.End(); }
    static void ClaimGoldQuest(bool isDaily, int gold);
    static void ClaimGemQuest(bool isDaily, int gems);

    static void EnterGacha() { counters.gacha = {VisitTime::Begin()}; }
    static void ExitGacha() { counters.gacha.time.End(); }
    static void OpenlootBox(int gems, int boxCount, bool isFree, bool isAds);
    static void GachaGetItem(int normalItems, int rareItems, int epicItems, int gold, int gems);

    static void EnterSetting() { counters.settings = VisitTime::Begin(); }
    static void ExitSetting() { counters.settings.End(); }
    static void ProfileEnter() { counters.profile = VisitTime::Begin(); }
    static void ProfileExit() { counters.profile.End(); }

    // Set by whoever opens the screen or starts the battle.
    inline static DirectPoint levelDirectPoint{}, endlessDirectPoint{};
    // homeDirectPoint is the exception: EnterHome works it out from lastTab and overwrites what
    // was set.
    inline static DirectPoint upgradeDirectPoint{}, mapDirectPoint{}, homeDirectPoint{};
    inline static TAB_TYPE lastTab{}, nextTab{};   // the tabs most recently left and entered

    inline static AnalyticsCounters counters;
};
