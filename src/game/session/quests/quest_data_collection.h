#pragma once

#include "game/core/event_id.h"

// Turns what happens in battles and the hangar into the events that quests count. Events go straight to the quests
// that QuestKeeper holds at that moment, so there is nothing to register or to remove. A test flight counts for
// nothing.
class QuestDataCollection {
    using enum EventID;

public:
    static QuestDataCollection& Instance() {
        static QuestDataCollection instance;
        return instance;
    }

    // The course of a battle
    void ResetDataPlay() { battle = {}; }
    void EnableShield() { battle.hasShield = true; }
    void DisableShield();
    void EnableOverload() { battle.hasOverload = true; }
    void DisableOverLoad() { battle.hasOverload = false; }
    void UseRevive() { battle.wasRevived = true; }
    void PassWave() { battle.wavesWithShield += battle.hasShield; }
    void PassWaveCampaignMode(float seconds);
    void PassWaveEndlessMode();
    void NotiUserPassLevel(int level);

    // Kills and pickups
    void KilledEnemy();
    void KilledHoader() { Post(NOTI_HOADER_KILLER); }
    void KillMiniBoss() { Post(NOTI_MINI_BOSS_KILLED); }
    void KillBoss() { Post(NOTI_BOSS_KILLED); }
    void PickGold() { Post(NOTI_GOLD_COLLECTED); }
    void CollectPowerUp() { Post(NOTI_POWER_UP_COLLECTED); }
    void UseBoosterAchivements() { Post(USE_BOOSTER_ACHIVEMENTS); }

    // Results
    void SetGetGoodRating(int level) { Post(NOTI_GET_GOODRATING, level); }
    void GetStarAchievements(int totalStars) { Post(GET_STAR_ACHIEVEMENTS, totalStars); }
    void PassXCampaingnAchievements(int levelsWon) { Post(PASS_X_CAMPAIGN_ACHIEVEMENTS, levelsWon); }
    void PassXCampaingnHardAchievements(int levelsWon) { Post(PASS_X_CAMPAIGN_HARD_ACHIEVEMENTS, levelsWon); }
    void PassWaveXEndlessAchievements(int waves) { Post(PASS_WAVE_X_ENDLESS_ACHIEVEMENTS, waves); }

    // The hangar and the economy
    void Upgrade2Times() { Post(NOTI_UPGRADE); }   // a ship or drone was upgraded
    void EvolveShip() { Post(NOTI_EVOLVE); }
    void SpendGold(float amount) { Post(NOTI_SPEND_GOLD, amount); }
    void SpendCrystal(float amount) { Post(NOTI_SPEND_CRYSTAL, amount); }
    void CollectionShipAchievements(int owned) { Post(COLLECTION_SHIP_ACHIEVEMENTS, owned); }
    void CollectionDroneAchievements(int owned) { Post(COLLECTION_DRONE_ACHIEVEMENTS, owned); }
    void TotalLevelShipAchivements(int levels) { Post(TOTAL_LEVEL_SHIP_ACHIEVEMENTS, levels); }
    void TotalLevelDroneAchivements(int levels) { Post(TOTAL_LEVEL_DRONE_ACHIEVEMENTS, levels); }

private:
    static void Post(EventID event, double value = 0);

    struct {
        bool hasOverload = false, hasShield = false, hadSlowWave = false, wasRevived = false;
        int wavesWithShield = 0;
    } battle;
};
