#pragma once

#include <array>
#include <string>

#include "game/data/levels/names.h"
#include "game/data/names.h"

// What the level-end events report about one battle. Most fields are named after their parameters.
struct LevelRecord {
    enum class Type { Normal, MiniBoss, Boss };

    int level = 0;
    Type levelType = Type::Normal;
    int levelStartTime = 0, duration = 0;             // s
    float boss_duration = 0, miniboss_duration = 0;   // s, of the last such wave
    int wave_passed = 0;
    int reward_gold = 0, reward_gem = 0, reward_gold_drop = 0, view_ads_bonus = 0;
    int revive_ads = 0, revive_gem = 0, revive_times = 0;
    int booster_gunupgrade = 0, booster_shield = 0, booster_overload = 0;   // 0 or 1
    std::array<int, 3> shipsUsed{-1, -1, -1};
    DRONE_NAME droneUsed1 = DRONE_NAME::Empty, droneUsed2 = DRONE_NAME::Empty;
    size_t deadCount = 0;
    std::array<int, 4> deathPoints{};      // the waves of the first deaths
    std::array<int, 4> bossDeadPhases{};   // deaths per phase; later phases count as the fourth
};

// Fills in the record of the current battle. Waves, phases and lives are 1-based.
class AnalyticInGame {
public:
    static void StartLevel(int level);   // starts a new record
    static void EndLevel();

    static void UseShip(int life, int shipId);
    static void UseDrone(DRONE_NAME left, DRONE_NAME right);
    static void PassWave() { ++record.wave_passed; }
    static void SetBossMiniBossDuration(WaveType type, float seconds);
    static void KillEnemy(const std::string& /*kind*/) {}   // no event reports kills
    static void Die(int wave);
    static void DieAtBossPhase(int phase);
    static void Revive(bool byAdvertisement, int crystals);
    static void Reward(int gold, int gems, int goldDrop);

    inline static LevelRecord record;
};
