#pragma once

#include <string>

// Where a player came from when a screen opened. Sent by name.
enum class DirectPoint {
    map,
    previous_level,
    replay,
    home_ship,
    popup,
    home,
    endlevel,
    popup_sale,
    popup_special_offer,
    splash,
    backfrom_map,
    shop,
    upgrade,
    defeat_popup,
    endless,
    nav_gacha,
    nav_quest,
    nav_shop,
    nav_upgrade,
    nav_play,
};

// Sent by name.
enum class PlayMode { campaign, endless, boss, hardmode };

// Where gold came from. Sent by name.
enum class Earn_gold { campaign, endless, bonus };
enum class Earn_crystal { campaign, purchase };

// What gold was spent on. Sent by name.
enum class Spent_gold { booster };

enum class TAB_TYPE;

// Accumulates statistics that span several events: per session, screen and level.
class AnalyticDataCollector {
public:
    static void StartNewSession() {}
    static void EndSession() {}

    static void EnterSetting() {}
    static void ExitSetting() {}

    static void PlayNewGame(PlayMode) {}
    static void LevelStart(int /*level*/) {}
    static void LevelEnd() {}
    static void EndCampaign(bool /*isWon*/, int /*goldCollected*/, int /*goldRewarded*/, int /*crystals*/,
                            int /*stars*/, bool /*isHard*/) {}
    static void EarnGold(Earn_gold /*source*/, int /*amount*/) {}
    static void EarnGem(Earn_crystal /*source*/, int /*amount*/) {}
    static void SelectProduct(const std::string& /*productId*/) {}
    static void CancelProduct(const std::string& /*productId*/) {}

    static void UpgradeShip(int /*gold*/, int /*crystals*/) {}
    static void EvolveShip(int /*gold*/, int /*crystals*/, int /*pieces*/) {}
    static void UnlockShip(int /*gold*/, int /*crystals*/, int /*pieces*/) {}

    static void EnterHome() {}
    static void ExitHome() {}
    static void EnterMap() {}
    static void ExitMap() {}
    static void PickLevel() {}
    static void HitClose() {}   // a popup was closed
    static void SpentGold(Spent_gold /*purpose*/, int /*amount*/) {}

    inline static DirectPoint upgradeDirectPoint = DirectPoint::upgrade;
    inline static DirectPoint levelDirectPoint = DirectPoint::map;
    inline static DirectPoint mapDirectPoint = DirectPoint::home;
    inline static TAB_TYPE lastTab{}, nextTab{};   // the tabs most recently left and entered
};
