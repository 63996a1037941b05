#pragma once

// Receives the gameplay events that quests count. Quests are not implemented yet.
class QuestDataCollection {
public:
    static QuestDataCollection& Instance() {
        static QuestDataCollection instance;
        return instance;
    }

    void ResetDataPlay() {}   // a new battle begins
    void PassWaveCampaignMode(float /*seconds*/) {}
    void PassWaveEndlessMode() {}
    void PassWaveXEndlessAchievements(int /*waves*/) {}   // in one run
    void NotiUserPassLevel(int /*level*/) {}
    void KilledEnemy() {}
    void KilledHoader() {}
    void KillMiniBoss() {}
    void KillBoss() {}
    void PickGold() {}
    void EnableShield() {}
    void DisableShield() {}
    void EnableOverload() {}
    void DisableOverLoad() {}
    void CollectPowerUp() {}
    void UseRevive() {}   // in this level
    void SetGetGoodRating(int /*level*/) {}
    void GetStarAchievements(int /*stars*/) {}
    void PassXCampaingnAchievements(int /*level*/) {}
    void PassXCampaingnHardAchievements(int /*level*/) {}
    void UseBoosterAchivements() {}
    void Upgrade2Times() {}   // a ship or drone was upgraded
    void EvolveShip() {}
    void TotalLevelShipAchivements(int /*levels*/) {}
    void TotalLevelDroneAchivements(int /*levels*/) {}
    void CollectionShipAchievements(int /*ships*/) {}
    void CollectionDroneAchievements(int /*drones*/) {}
    void SpendGold(float) {}
    void SpendCrystal(float) {}
};
