#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/data/save/save_records.h"

// The player's save: owns the seven records and is the only way to read or change them. After a change that a player
// would miss after a crash (balances, ships, training, purchases, level results), all records are written together at
// the end of the frame. Other changes wait for the next save: on pause, on quit and before each scene change.
class DataKeeper {
public:
    static constexpr int Online_Live = 3;    // lives in an online match
    static constexpr int scoreEnemy = 300;   // score in an online match
    static constexpr int scoreItem = 100;

    // Loads the local save, or creates a new one.
    DataKeeper();

    void LoadData();
    void NewData();
    void ClearData() { NewData(); }
    void SaveAllData();
    // Requests SaveAllData at the end of this frame.
    void SaveSoon();
    bool IsSavePending() const { return savePending; }
    // In this device's time zone, which may have changed since.
    static int LastSaveTime();
    static void SetLastSaveTime(int time);

    // Each record as JSON, as stored both locally and in the cloud.
    std::string GetPlayerDataJson() const;
    std::string GetPlayerShipJson() const;
    std::string GetPlayerProgressJson() const;
    std::string GetPlayerInappJson() const;
    std::string GetTrackingJson() const;
    std::string GetPilotTrainingJson() const;
    // Takes over a cloud save, without saving it: JSON strings under "pd", "ps", "pp", "pi", "t" and "pt". Missing
    // records are reset. If any record is unreadable, nothing changes and the result is false. The fail scores stay.
    bool RestoreSnapshot(const Json& snapshot);
    // Makes a save that others have filled up as small as any.
    void KeepEssentials();

    // Currencies, items, buffs and boosters. Item and buff names are those of ITEM_NAME.
    int Gold() const { return playerData.gold; }
    int Crystal() const { return playerData.crystal; }
    // A negative value spends; returns false if the balance is too low.
    bool AddGold(int value);
    bool AddCrystal(int value);
    const ItemInfo* GetItemInfo(std::string_view itemName) const;
    int GetItemQuantity(std::string_view itemName) const;
    void AddItem(std::string_view itemName, int quantity);
    void SetItemQuantity(std::string_view itemName, int quantity);
    int GetNumberItemRemainSupplyShop(ITEM_NAME itemName) const;
    const BuffInfo* GetBuffInfo(std::string_view buffName) const;
    void ResetBuff(std::string_view buffName);
    void AddBuffTime(std::string_view buffName, float hour);
    int GetBuffRemainTime(std::string_view buffName) const;   // s
    float GetBuffRemainHour(std::string_view buffName) const;
    float GetBuffRemainPercentage(std::string_view buffName) const;   // 0 to 1; NaN after a reset
    int BoosterShieldCount() const { return playerData.booster.shieldBoosterCount; }
    int BoosterOverloadCount() const { return playerData.booster.overloadBoosterCount; }
    int BoosterGunCount() const { return playerData.booster.gunBoosterCount; }
    void AddBoosterShield(int value);
    void AddBoosterOverload(int value);
    void AddBoosterGun(int value);
    void ConsumeShieldBooster(int value);
    void ConsumeOverloadBooster(int value);
    void ConsumeGunBooster(int value);
    int FreeRevive() const { return playerData.numberFreeRevive; }
    void AddFreeRevive(int value);
    int GetNumberSupplyBox() const { return playerData.numberFreeSupplyBox; }
    void AddFreeSupplyBox(int value);
    float GetStackPurchaseBonusDamage() const { return playerData.stackPurchaseBonusDamage; }
    void SetStackPurchaseBonusDamage(float value);
    bool IsFirstReviveFree() const { return playerData.firstReviveFree; }

    // Ships and drones. The hangar charges the costs, not these methods. Unlocking invalidates the pointers.
    const ShipInfo* GetShipInfo(int shipId) const;
    const ShipInfo* GetShipInfo(SHIP_NAME shipName) const;
    const ShipInfo* UnlockShip(int shipId, SHIP_NAME shipName);
    void AddUnlockShip(int shipId, SHIP_NAME shipName);   // only if it isn't owned
    bool EvolveShip(int shipId);
    bool UpgradeShip(int shipId);
    int GetShipCount() const { return static_cast<int>(playerShip.ships.size()); }
    int GetTotalShipUpgradeLevels() const;
    int GetShipLevel(int shipId) const;
    int GetShipEvolve(int shipId) const;
    const std::vector<ShipInfo>& GetListShips() const { return playerShip.ships; }
    const DroneI* UnlockDrone(DRONE_NAME droneName);
    bool EvolveDrone(DRONE_NAME droneName);
    bool UpgradeDrone(DRONE_NAME droneName);
    const DroneI* GetDroneI(DRONE_NAME droneName) const;
    const DroneI* GetDroneInfo(DRONE_NAME droneName) const { return GetDroneI(droneName); }
    int GetDroneLevel(DRONE_NAME droneName) const;
    int GetDroneEvolve(DRONE_NAME droneName) const;
    int GetTotalDroneUpgradeLevels() const;
    const std::vector<DroneI>& GetListDrones() const { return playerShip.drones; }
    int DroneCount() const { return static_cast<int>(playerShip.drones.size()); }
    int GetDroneCount() const { return DroneCount(); }
    int CurrentSelectedShipId() const { return playerProgress.currentSelectedShipId; }
    void SetCurrentSelectedShipId(int shipId);
    // Accepts Empty or an owned drone; ignores anything else.
    void SelectDrone1(DRONE_NAME droneName);
    void SelectDrone2(DRONE_NAME droneName);
    DRONE_NAME SelectedDrone(int slot) const;   // 0: first slot, otherwise the second
    const DroneI* DroneSelected(int slot) const { return GetDroneI(SelectedDrone(slot)); }

    // Levels, stars, endless mode and sessions.
    const LevelProgress* GetLevelProgress(int level) const;
    const LevelProgress* GetHardLevelProgress(int level) const;
    void PlayLevel(int level);
    void PlayHardLevel(int level);
    // Records which star conditions an attempt met and returns the level's best rating. Conditions met in different
    // attempts add up.
    int UpdateLevelProgress(int level, bool result, bool status1, bool status2, bool status3, bool hardMode);
    int SetTotalStar();
    int TotalStar() const;
    int GetStarRatingByLevel(int level, bool hardMode) const;
    int GetStarRatingCountByLevel(int level, int star, bool hardMode) const;
    int GetConditionCountByLevel(int level, int condition, bool hardMode) const;
    int GetLevelPlayedTimes(int level) const;
    int GetHardLevelPlayedTimes(int level) const;
    int GetLevelWinTime(int level) const;
    int GetHardLevelWinTime(int level) const;
    int LastPlayedLevel() const { return playerProgress.lastPlayedLevel; }
    int LastPlayedHardLevel() const { return playerProgress.lastPlayedHardLevel; }
    int LastPlayedLevelTotalPlayTimes() const { return GetLevelPlayedTimes(LastPlayedLevel()); }
    int LastPlayedHardLevelTotalPlayTimes() const { return GetHardLevelPlayedTimes(LastPlayedHardLevel()); }
    int GetMaxLevel() const;   // highest playable level
    int GetMaxHardLevel() const;
    bool IsLevelPlayable(int level, bool hardMode) const;
    int GetLevelMaxCurrent(bool isHard) const;   // number of levels won
    void SaveWavePassEndless() { ++playerProgress.weeklyPassedEndlessWaves; }
    int GetWeeklyTotalPassedEndless() const { return playerProgress.weeklyPassedEndlessWaves; }
    void ResetWeeklyPassedEndlessWaves() { playerProgress.weeklyPassedEndlessWaves = 0; }
    void SaveHighestEndlessPassedWave(int wave);
    int GetHighestEndlessPassedWave() const { return playerProgress.maxEndlessPassedWave; }
    void NewSession() { ++playerProgress.sessionCount; }
    int GetSessionCount() const { return playerProgress.sessionCount; }
    bool UseLootBox(int lootBoxId);           // returns true if it was already used
    void SetCurrentPlayProgress(int level);   // for development: marks this many levels as won

    // Purchases.
    const InappData* GetInappData(std::string_view productId) const;
    const InappData* GetProductPurchased(std::string_view productId) const { return GetInappData(productId); }
    bool IsProductPurchased(std::string_view productId) const { return GetInappData(productId) != nullptr; }
    void Purchase(std::string_view productId, float value, float price, float expireDays);
    float GetTotalPayment() const { return playerInapp.totalPayment; }
    float GetTotalValue() const { return playerInapp.totalValues; }
    float GetProductPayment(std::string_view productId) const;
    float GetProductValues(std::string_view productId) const;
    int GetProductPurchaseTimes(std::string_view productId) const;
    bool CheckExpiredPack(std::string_view productId) const;
    void CountPurchasedIAP() { ++trackingData.sumPurchasedIAP; }
    int GetSumPurchasedIAP() const { return trackingData.sumPurchasedIAP; }
    void PurchaseDailyGiftPack(std::string_view productId, int rewardDays);
    void RecieveDailyCrystal(std::string_view productId, int daysRecieved);
    int GetDaysForDailyCrystalPack(std::string_view productId) const;

    // The trading licence: a 30-day subscription with a daily bonus.
    void CreateSubscriptionPackPurchaseTime();
    bool IsActiveSubscription() const;   // true if it is on offer, i.e. not currently running
    int NumberDayBonusSubscriptionPack() const;
    void SetDayBonusSubscriptionPackWhenReceved();
    std::string GetTimeBonusSubscriptionRemain() const;

    // Offer start times. With createStartTime, a getter starts an offer that hasn't started yet.
    void CreateStarterPackTime(int time) { trackingData.StarterPackCreateTime = time; }
    void CreateSurvivalKitPackTime();
    void CreateEnhancementPackTime();
    void CreateBravePackTime();
    void CreateEvolveRareShipPackTime();
    void CreateEvolveEpicShipPackTime();
    int GetStarterPackTime(bool createStartTime);
    int GetSurvivalKitPackTime(bool createStartTime);
    int GetEnhancementPackTime(bool createStartTime);
    int GetBravePackTime(bool createStartTime);
    int GetEvolveRareShipPackTime(bool createStartTime);
    int GetEvolveEpicShipPackTime(bool createStartTime);
    // Sets and returns each offer's availability code. Pass -1 to read without setting.
    int CheckCanOfferStarterPack(int value);
    int CheckCanOfferBravePack(int value);
    int CheckCanOfferSurvivalKit(int value);
    int CheckCanOfferEnhancement(int value);
    int CheckCanOfferEvolveRare(int value);
    int CheckCanOfferEvolveEpic(int value);
    int GetSetShipIdCurrentEvolveRarePack(int value);   // pass 1000 to read without setting
    int GetSetShipIdCurrentEvolveEpicPack(int value);
    bool SetGetStaterPack1stWinLevel(int value);   // 0 or 1 sets; anything else only reads
    void CreateTimeOffersRevive();
    int GetTimeOffersRevive() const { return trackingData.offersReviveCreateTime; }
    void CountRevivePerHour() { ++trackingData.sumRevivePerHour; }
    int GetSumRevivePerHour() const { return trackingData.sumRevivePerHour; }

    // Quests.
    void CountFinishQuest(std::string_view questMode, std::string_view quest);
    void ResetCountFinishQuest(std::string_view questMode, std::string_view quest);
    int GetFinishQuestCount(std::string_view questMode, std::string_view quest) const;
    void CreateNewDailyQuestTime();
    bool IsRefreshDailyQuest();
    void CreateNewWeeklyQuestTime();
    bool IsRefreshWeekyQuest() const;

    // Supply shop timers.
    void CreateNewSupplyShopTime(bool noChangeAds);
    bool IsRefreshSupplyShop() const;
    void CreateAdsSupplyShopTime();
    bool IsRefreshAdsSupplyShop() const;
    int GetTimeRemainSupplyShopReset() const;   // s, negative once expired
    int GetTimeRemainAdsSupplyShopReset() const;
    void CheckButtonResetSupplyShop();
    int GetMaxResetSupplyShop(int offset);   // adds offset to today's paid resets and returns them

    // Gift codes and friends.
    int GetCountSendGiftCode() const { return trackingData.countSendGiftCode; }
    const std::string& GetListGiftCodeReceved() const { return trackingData.listGiftCodeReceved; }
    void AddGiftCodeReceved(std::string_view giftCode);
    void RemoveGiftCodeReceved(std::string_view giftCode);
    const std::vector<std::string>& GetListGiftCodeClaimed() const { return trackingData.listGiftCodeClaimed; }
    void AddListGiftCodeClaimed(std::string_view giftcode);
    const std::vector<std::string>& GetListFriendsFB() const { return trackingData.FB_FRIENDS; }
    void AddFriendFB(std::string_view idFriend);
    void SetPlayerFbName(std::string_view playerName);
    std::string GetPlayerFbName() const;

    // Menu tutorials. The front of the queue is the one being shown.
    const std::vector<TutorialData>& GetTutorialQueue() const { return trackingData.tutorialQueue; }
    const std::vector<TutorialData>& GetTutorialSuccess() const { return trackingData.tutorialSuccess; }
    void ChangeTutorialQueue(TutorialData tut, bool addQueue);
    void AddTutorialSuccess(TutorialData tut);
    bool GetEnableTutorial() const { return trackingData.enableTutorial; }
    void ChangeEnableTutorial(bool enable) { trackingData.enableTutorial = enable; }
    int GetTutorialStep() const { return trackingData.tutorialStep; }
    void SetTutorialStep(int value) { trackingData.tutorialStep = value; }

    // Notifications, badges and feature unlocks.
    int64_t GetDayOfReceiveNotify() const { return trackingData.dayOfReceiveNotify; }
    void SetDayOfReceiveNotify(int64_t day) { trackingData.dayOfReceiveNotify = day; }
    const std::map<BOX_TYPE, int>& GetMap4Focus() const { return trackingData.map4BoxFocus; }
    bool CountMap4Focus(BOX_TYPE key, int value);   // true when the count reaches 5 and resets
    void ResetItemMap4Focus(BOX_TYPE key);
    void AddNewShipUnlocked(int idShip) { trackingData.listNewShipUnlock.push_back(idShip); }
    bool IsNewShip(int idShip) const;
    void RemoveNewShipUnlocked(int idShip);
    bool IsHasNewShip() const { return !trackingData.listNewShipUnlock.empty(); }
    void SetTimeWatchAdsQuest();
    int TimesSinceLastWatchAdsQuest() const;   // s
    void SetTimeWatchAdsGacha();
    int TimesSinceLastWatchAdsGacha() const;
    bool IsViewedNotiAdsSupplyBox() const { return trackingData.isViewedNotiAdsSupplyBox; }
    void SetViewedNotiAdsSupplyBox() { trackingData.isViewedNotiAdsSupplyBox = true; }
    void SetNotViewedNotiAdsSupplyBox() { trackingData.isViewedNotiAdsSupplyBox = false; }
    int SetGetLevelShowRating(int value);   // pass 0 to read without setting
    int GetSumShipCanEvolve() const { return trackingData.sumShipCanEvolve; }
    void SetSumShipCanEvolve(int sum) { trackingData.sumShipCanEvolve = sum; }
    void SetCurrentLevelUnlock(int level);   // never decreases
    int GetCurrentLevelUnlockProgression();
    void SetCurrentHardLevelUnlock(int level);
    int GetCurrentHardLevelUnlockProgression() const { return trackingData.currentHardLevelUnlockProgression; }
    void SetFirstTimeProgression(std::string_view progressName);
    bool IsFirstTimeProgression(std::string_view progressName) const;
    void SaveCountReceiveDailiGift() { ++trackingData.dailyGiftProgress.curDay; }
    int GetCurDayDailyGift();

    // Daily endless milestones.
    int NumEndlessRewardReceived();
    const TrainingTrack& EndlessRewardReceived() const { return trackingData.endlessRewardTracking.rewards; }
    int GetEndlessRewardReceivedTime() const { return trackingData.endlessRewardTracking.receivedRewardTime; }
    void SaveEndlessRewardTimeReceived(int numReward);

    // Pilot training: six tracks of three steps.
    int TrainingCardAmount() const { return pilotTraining.trainingCard; }
    void EarnTrainingCard(int value);
    int GetGunUpgradeLevel();
    int GetOverloadLevel();
    int GetShieldLevel();
    int GetMissileLevel();
    int GetWealthLevel();
    int GetDroneTrainingLevel();
    int GetPilotDroneLevel() { return GetDroneTrainingLevel(); }
    // Spends `cost` cards on the next step. Returns false if the track is complete or there are too few cards.
    bool GunUpgradeLevelUp(int cost);
    bool OverloadLevelUp(int cost);
    bool ShieldLevelUp(int cost);
    bool MissileLevelUp(int cost);
    bool WealthLevelUp(int cost);
    bool DronesLevelUp(int cost);

    // How much the player has struggled with a level; halves every hour.
    const FailScore& GetFailScore(int level, bool isHardMode);
    int GetLevelFailScore(int level, bool isHardMode) { return GetFailScore(level, isHardMode).score; }
    int UpdateFailScore(int level, int score, bool isHardMode);
    void DeleteLevelFailScore(int level, bool isHardMode);

    // Moves timestamps that lie in the future to the present. Otherwise, setting the device clock back would leave the
    // player waiting for years, or make a boost endless. A boost or licence that would start later keeps its length and
    // starts now. The supply shop handles its own timers.
    void ClampTimestamps();

private:
    static PlayerData NewPlayerData();
    static PlayerShip NewPlayerShip();
    static TrackingData NewTrackingData();
    static PilotTraining NewPilotTraining();
    void NewForTest();

    void RepairSelections();

    bool ChangeBalance(int& balance, int value, const char* failureMessage);
    void ChangeCount(int& count, int value);   // a gift can be of any size
    void FakePlayerDataInfo() const;
    void ChangeShip(ShipInfo& ship);
    void ChangeDrone(DroneI& drone);
    void SelectDrone(DRONE_NAME& slot, DRONE_NAME droneName);
    std::vector<LevelProgress>& Levels(bool hardMode);
    int GetLevelStat(int level, bool hardMode, int LevelProgress::*field) const;
    QuestCount& FindOrAddQuestCount(std::string_view questMode, std::string_view quest);
    bool LearnStep(TrainingTrack& track, int cost);
    FailScore& CurrentFailScore(int level, bool isHardMode);

    PlayerData playerData;
    PlayerShip playerShip;
    PlayerProgress playerProgress;
    PlayerInapp playerInapp;
    TrackingData trackingData;
    PilotTraining pilotTraining;
    DynamicDifficulty dynamicDifficulty;
    bool savePending = false;
};
