#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/data/names.h"
#include "platform/io/record.h"

// The seven records of a player's save, each stored as its own JSON string. Old saves must stay loadable: a field's
// name is its key, its default here applies when an old save lacks the key (a new player may start with a different
// value), and new fields go at the end. Times are wall-clock seconds.

struct BoosterData {
    int shieldBoosterCount = 0;
    int overloadBoosterCount = 0;
    int gunBoosterCount = 0;   // sold as DAMAGE_BOOST
    RECORD(shieldBoosterCount, overloadBoosterCount, gunBoosterCount)
};

struct BuffInfo {
    std::string buffName;   // an ITEM_NAME as a string
    int expireTime = 0;
    int startTime = 0;
    int totalBuffTime = 0;   // s, since the last reset
    RECORD(buffName, expireTime, startTime, totalBuffTime)
};

struct ItemInfo {
    std::string itemName;   // an ITEM_NAME as a string
    int quantity = 0;
    RECORD(itemName, quantity)
};

struct PlayerData {
    int gold = 500;
    int crystal = 10;
    int totalStar = 0;
    bool firstReviveFree = false;
    BoosterData booster;
    int numberFreeRevive = 0;
    int numberFreeSupplyBox = 0;
    std::vector<BuffInfo> buffInfos;
    std::vector<ItemInfo> itemInfos;
    float stackPurchaseBonusDamage = 0;
    RECORD(gold, crystal, totalStar, firstReviveFree, booster, numberFreeRevive, numberFreeSupplyBox, buffInfos,
           itemInfos, stackPurchaseBonusDamage)
};

struct ShipInfo {
    int shipId = 0;
    SHIP_NAME shipName = SHIP_NAME::VALIANT;
    int power = 0;
    int evolve = 0;
    int level = 0;
    RECORD(shipId, shipName, power, evolve, level)
};

struct DroneI {
    DRONE_NAME droneName = DRONE_NAME::Falcon;
    int power = 0;
    int evolve = 0;
    int level = 0;
    RECORD(droneName, power, evolve, level)
};

struct PlayerShip {
    std::vector<ShipInfo> ships;   // in the order of unlocking
    std::vector<DroneI> drones;
    RECORD(ships, drones)
};

struct LevelProgress {
    int level = 0;
    int totalPlayedTimes = 0;
    int winTimes = 0;
    int star = 0;   // the best result
    int oneStarCount = 0;
    int twoStarCount = 0;
    int threeStarCount = 0;
    int totalRevive = 0;
    int conditionOne = 0;   // how often each star's condition was met
    int conditionTwo = 0;
    int conditionThree = 0;
    RECORD(level, totalPlayedTimes, winTimes, star, oneStarCount, twoStarCount, threeStarCount, totalRevive,
           conditionOne, conditionTwo, conditionThree)
};

struct PlayerProgress {
    std::vector<LevelProgress> levelProgress;   // in the order of first play
    std::vector<LevelProgress> hardLevelProgress;
    std::vector<int> usedLootBoxIds;
    int lastPlayedLevel = 0;
    int lastPlayedHardLevel = 0;
    int maxEndlessPassedWave = 0;
    int sessionCount = 0;
    int currentSelectedShipId = 0;
    int weeklyPassedEndlessWaves = 0;
    DRONE_NAME drone1Selected = DRONE_NAME::Empty;
    DRONE_NAME drone2Selected = DRONE_NAME::Empty;
    RECORD(levelProgress, hardLevelProgress, usedLootBoxIds, lastPlayedLevel, lastPlayedHardLevel, maxEndlessPassedWave,
           sessionCount, currentSelectedShipId, weeklyPassedEndlessWaves, drone1Selected, drone2Selected)
};

struct InappData {
    static constexpr int never = -1;

    std::string productId;
    float productValue = 0;   // total crystals
    float productCost = 0;    // total price
    int purchaseTimes = 0;
    int expireTime = 0;   // or `never`; 0 for a product without a duration
    RECORD(productId, productValue, productCost, purchaseTimes, expireTime)
};

struct DailyGiftPack {
    std::string productId;
    int remainDays = 0;
    int recieveCrystalTime = 0;   // midnight of the last claim
    RECORD(productId, remainDays, recieveCrystalTime)
};

struct PlayerInapp {
    float totalPayment = 0;
    float totalValues = 0;
    std::vector<InappData> inappDatas;
    std::vector<DailyGiftPack> dailyGiftPacks;
    RECORD(totalPayment, totalValues, inappDatas, dailyGiftPacks)
};

struct QuestCount {
    std::string questMode;
    std::string quest;
    int count = 0;
    RECORD(questMode, quest, count)
};

struct ProgressionCount {
    std::string progressionName;
    int state = 0;
    RECORD(progressionName, state)
};

struct DailyGiftProgress {
    int curDay = 0;   // from 0
    int receiveGiftTime = 0;
    RECORD(curDay, receiveGiftTime)
};

struct EndlessRewardTracking {
    static constexpr size_t milestoneCount = 6;

    std::optional<std::vector<int>> rewards;   // per milestone: its number once claimed, else 0
    int receivedRewardTime = 0;                // midnight of that day
    RECORD(rewards, receivedRewardTime)
};

struct TrackingData {
    std::vector<QuestCount> questCounts;
    int dailyQuestCreateTime = 0;
    int weeklyQuestCreateTime = 0;
    int supplyShopCreateTime = 0;
    int subscriptionStartTime = 0;
    int subscriptionEndTime = 0;
    int sumBoughtStarterPack = 0;
    int sumPurchasedIAP = 0;
    int StarterPackCreateTime = 0;
    int SurvivalKitPackCreateTime = 0;
    int EnhancementPackCreateTime = 0;
    int BravePackCreateTime = 0;
    int EvolveRareShipPackCreateTime = 0;
    int EvolveEpicShipPackCreateTime = 0;
    int CanOfferStarterPack = 0;
    int CanOfferBravePack = 0;
    int CanOfferSurvivalKit = 0;
    int CanOfferEnhancement = 0;
    int CanOfferEvolveRare = 0;
    int CanOfferEvolveEpic = 0;
    bool staterPack1stWinLevel = false;
    int levelShowRating = 0;
    int shipIdCurrentEvolveRarePack = -1;
    int shipIdCurrentEvolveEpicPack = -1;
    int offersReviveCreateTime = 0;
    int sumRevivePerHour = 0;
    int lastWatchAdsTime = 0;
    int firstWatchAdsQuestTime = 0;
    int numWatchAdsQuest = 0;
    int lastWatchAdsTimeGacha = 0;
    int firstWatchAdsQuestTimeGacha = 0;
    std::vector<int> listNewShipUnlock;
    int currentLevelUnlockProgression = 0;
    int currentHardLevelUnlockProgression = 0;
    std::vector<ProgressionCount> progressionCounts;
    DailyGiftProgress dailyGiftProgress;
    EndlessRewardTracking endlessRewardTracking;
    int sumShipCanEvolve = 0;
    bool isViewedNotiAdsSupplyBox = false;
    std::string playerFbName;
    int countSendGiftCode = 0;
    std::string listGiftCodeReceved;   // each followed by ","
    std::vector<std::string> FB_FRIENDS;
    std::vector<TutorialData> tutorialQueue;
    std::vector<TutorialData> tutorialSuccess;
    int tutorialStep = 0;
    bool enableTutorial = false;
    int adsSupplyShopCreateTime = 0;
    std::vector<std::string> listGiftCodeClaimed;
    int64_t dayOfReceiveNotify = 0;
    std::map<BOX_TYPE, int> map4BoxFocus;
    int maxResetSupplyShop = 0;   // paid resets on dayResetSupplyShop
    int dayResetSupplyShop = 0;   // days since 1970

    // Written out instead of RECORD because one stored key is a reserved identifier in C++.
    template <class Visitor>
    void VisitFields(Visitor& visit) {
        EACH(VISIT_FIELD, visit, questCounts, dailyQuestCreateTime, weeklyQuestCreateTime, supplyShopCreateTime,
             subscriptionStartTime, subscriptionEndTime, sumBoughtStarterPack, sumPurchasedIAP, StarterPackCreateTime,
             SurvivalKitPackCreateTime, EnhancementPackCreateTime, BravePackCreateTime, EvolveRareShipPackCreateTime,
             EvolveEpicShipPackCreateTime, CanOfferStarterPack, CanOfferBravePack, CanOfferSurvivalKit,
             CanOfferEnhancement, CanOfferEvolveRare, CanOfferEvolveEpic, staterPack1stWinLevel, levelShowRating,
             shipIdCurrentEvolveRarePack, shipIdCurrentEvolveEpicPack, offersReviveCreateTime, sumRevivePerHour,
             lastWatchAdsTime, firstWatchAdsQuestTime, numWatchAdsQuest, lastWatchAdsTimeGacha,
             firstWatchAdsQuestTimeGacha, listNewShipUnlock, currentLevelUnlockProgression,
             currentHardLevelUnlockProgression, progressionCounts, dailyGiftProgress, endlessRewardTracking,
             sumShipCanEvolve, isViewedNotiAdsSupplyBox, playerFbName, countSendGiftCode, listGiftCodeReceved)
        visit("__FB_FRIENDS__", FB_FRIENDS);
        EACH(VISIT_FIELD, visit, tutorialQueue, tutorialSuccess, tutorialStep, enableTutorial, adsSupplyShopCreateTime,
             listGiftCodeClaimed, dayOfReceiveNotify, map4BoxFocus, maxResetSupplyShop, dayResetSupplyShop)
    }
};

// One entry per step of a training track: 1 if learned, else 0.
using TrainingTrack = std::optional<std::vector<int>>;

struct PilotTraining {
    static constexpr size_t stepsPerTrack = 3;

    TrainingTrack gunUpgrade, overload, shield, missile, wealth, drones;
    int trainingCard = 0;
    RECORD(gunUpgrade, overload, shield, missile, wealth, drones, trainingCard)
};

struct FailScore {
    int level = 0;
    int score = 0;
    int lastUpdate = 0;
    RECORD(level, score, lastUpdate)
};

struct DynamicDifficulty {
    std::vector<FailScore> failScores;
    std::vector<FailScore> failScoresHardMode;
    RECORD(failScores, failScoresHardMode)
};

// A pilot's skill, kept in the user-data tree.
struct OwnedSkill {
    // "@?@" is replaced by the skill's name.
    static constexpr const char* KEY_STORE_SKILL = "skill_@?@";
    static constexpr const char* KEY_STORE_LEVEL_SKILL = "skill_@?@_level";
    static constexpr const char* KEY_STORE_POWER_SKILL = "skill_@?@_power";
    static constexpr const char* KEY_STORE_NUM_UPGRADE = "skill_@?@_num_upgrade";

    PILOT_SKILL nameSkill = PILOT_SKILL::GUNNERY;
    int idSkill = 0;
    float power = 0;
    int level = 0;
    int num_upgrade = 0;
};

// Records that the game doesn't store yet.

struct LootBoxHistory {
    static constexpr const char* keyTemplate = "key_store_loot_box_@?@";
};

struct OwnItem {
    ITEM_NAME itemName{};
    int sum = 0;
    RECORD(itemName, sum)
};

struct PrefKey {};
