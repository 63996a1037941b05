#pragma once

#include <array>
#include <ctime>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "game/data/names.h"
#include "platform/base/math.h"
#include "platform/base/random.h"
#include "platform/engine.h"

struct GameWave;

// Game-wide state that lasts for one run of the game and is not saved. Each test starts with these defaults.
struct RuntimeFlags {
    // Development flags.
    bool inTesting = false;
    bool testMode = false;
    bool useCheatData = false;
    bool isUnlockAll = false;
    bool isTest = false;      // unlocks all levels; the battle does not pause when the window loses focus
    int firstWave = 0;        // index of the wave that a level starts with
    bool hasWallet = false;   // the test store declines what the player's small wallet doesn't cover

    bool useCustomOffers = true;
    bool useRating = true;
    bool useAdmob = true;
    // Remote config flags; 1 is on.
    int show_notify = 0;
    int enble_buff_damage_purchase = 0;
    int show_cross_ads = 0;

    int gameLaunchTime = 0;
    int ignoredBoosterLessons = 0;
    bool canShowPopupCustomOfferSessionStart = true;
    bool canShowPopupCustomOfferBackToMain = false;
    int indexShowPopupOnHome = 0;
    bool packInHomeclicked = false;
    TypeCrystalsPacks typePackInHome = TypeCrystalsPacks::None;
    bool isFreeClassicSupplyBoxFromNoti = false;
    ITEM_NAME itemNameSupplyInHome = ITEM_NAME::NONE_ITEM;
    int itemNameSupplyInHomeSale = 0;   // percent
    bool supplyShopInHomeclicked = false;
    bool miniBossYellowIsDestroy = false;
    int seedRandomWaveMeteorNew = 0;
    std::map<std::string, std::string> IAP_PRICE_STRING;   // by the store's product id
    std::shared_ptr<GameWave> GAME_WAVE_CURRENT;           // the most recently started wave
    bool canRequestLeaderBoard = true;
    bool canRequestLeaderBoardPvP = true;
};

// Game-wide constants, run-time flags and helpers: play area, wall clock, 2D math, number and time formatting.
class Static {
public:
    static constexpr int maxLevel = 104;
    static constexpr int maxHardModeLevel = 16;
    static constexpr int maxEvolve = 3;
    static constexpr int maxDroneEvolve = 4;
    static constexpr float bgSpeed = 1;
    static constexpr float leapSpeed = 19;
    static constexpr int escape = 27;                     // key code of the back key
    static constexpr int resetGachaTime = 28800;          // s
    static constexpr int resetSupplyShopTime = 14400;     // s
    static constexpr int resetAdsSupplyShopTime = 7200;   // s
    static constexpr int resetAdsQuestTime = 10800;       // s
    static constexpr bool show_tutorial = true;

    inline static RuntimeFlags flags;
    inline static Random rng = Random::FromEntropy();
    static constexpr std::array<int, 4> CoinValues{1250, 250, 50, 10};

    // Preference keys of remotely configured balance settings.
    static constexpr const char* usedropratemod = "usedropratemod";
    static constexpr const char* usedynamicdifficulty = "usedynamicdifficulty";
    static constexpr const char* dynamicbonusmax = "dynamicbonusmax";

    // Save folders, with a trailing "/". The legacy ones (without "New") are only read.
    static std::string strPathSavedDataNew();
    static std::string strPathSavedData();
    static std::string strPathSavedRDataNew();
    static std::string strPathSavedRData();

    // The visible area, in world units.
    static float MaxX();
    static float MaxY();
    static float MinX() { return -MaxX(); }
    static float MinY() { return -MaxY(); }
    static float TopEdge() { return MaxY() + 0.3f; }
    static float BottomEdge() { return MinY() - 0.3f; }

    static constexpr float WaveDelay = 2;             // s
    static constexpr float enemyAttackCoolDown = 3;   // s
    static constexpr float FallSpeed = 2.5f;
    static float RandomAttackCoolDown();   // s
    static float RandomDiveCoolDown();     // s

    // The device's local time, counted from 1970.
    static int CurrentTimeInSecond();
    static int64_t CurrentTimeInMilisec();
    static int64_t CurrentTimeInMilliSec() { return CurrentTimeInMilisec(); }
    static std::tm CurrentDate();
    static std::tm Seconds2Date(double seconds);

    static std::string GetDeviceId();
    static std::string GetMyIdLeaderboard();
    static std::string GetNickName();

    static constexpr float DegreeToRadian(float degrees) { return degrees * pi / 180; }
    static Vec2 VectorByRotateAngle(float angle, Vec2 vector) { return vector.Rotated(angle); }
    // Positive when the second direction points to the right of the first.
    static constexpr float AngleDir(Vec2 a, Vec2 b) { return a.y * b.x - a.x * b.y; }
    static Vec2 GetPointFromPoint(float distance, Vec2 direction, Vec2 fromPoint) {
        return fromPoint + direction.Normalized() * distance;
    }
    static float DurationFromSpeed(Vec2 a, Vec2 b, float speed) { return Distance(a, b) / speed; }
    // Linear interpolation between two known points; extrapolates outside them.
    static constexpr float DifficultStatCalculate(float z, float lower, float higher, float statLower,
                                                  float statHigher) {
        return statLower + (z - lower) / (higher - lower) * (statHigher - statLower);
    }
    // Rotates a node so that its x axis (-y for Plus90, +y for Minus90) points at a world position.
    static void LookAtDirection2D(Node& node, Vec2 target);
    static void LookAtDirection2DPlus90(Node& node, Vec2 target);
    static void LookAtDirection2DMinus90(Node& node, Vec2 target);
    static void LookAtTarget(Node& node, Vec2 target) { LookAtDirection2DMinus90(node, target); }

    // Lenient JSON getters. Numbers may be strings; null, false, "false" and "" count as missing.
    static std::string GetNodeStringValue(const Json& node, std::string_view key, std::string_view fallback);
    static int GetNodeIntValue(const Json& node, std::string_view key, int fallback);
    static float GetNodeFloatValue(const Json& node, std::string_view key, float fallback);
    static bool GetNodeBoolValue(const Json& node, std::string_view key, bool fallback);
    static bool NodeHasKey(const Json& node, std::string_view key);

    // "#RRGGBB" or "#RRGGBBAA". Throws DataError.
    static Color Parse(std::string_view text);

    // Stars needed to enter a campaign level.
    static constexpr int GetStarLevelRequirement(int level) { return level < 24 ? 0 : level / 8 * 16 - 26; }
    static constexpr bool ItemNameIsShipParts(ITEM_NAME item) { return item <= ITEM_NAME::TEMPEST_PIECES; }
    static constexpr SHIP_RARITY GetRarityShipById(int id) {
        return id == 0 ? SHIP_RARITY::COMMON : id < 4 ? SHIP_RARITY::RARE : SHIP_RARITY::EPIC;
    }

    template <class List>
    static void Shuffle(List& list) {
        rng.Shuffle(list);
    }

    static std::string FormatNumberShorter(int number);                                        // 12345: "12.3K"
    static std::string FormatNumberAddChar(int number, std::string_view separator, int max);   // 1234567: "1,234,567"
    static std::string FormatTime(int seconds);                                                // the two largest units
    static std::string FormatTimeLong(int seconds);                                            // all units
    static std::string GetNumberItemNameFormatString(ITEM_NAME item, int amount);
    // Returns a localization key, or an empty string.
    static std::string GetTooltipTextby(ITEM_NAME item);

    // Obfuscates a string against casual inspection of the save folder. This is not real encryption.
    static std::string Encrypt(std::string_view text);
    // Returns plain JSON unchanged. Throws DataError.
    static std::string Decrypt(std::string_view text);
};
