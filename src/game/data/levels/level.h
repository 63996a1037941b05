#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/data/levels/names.h"

class DesignKeys;

// One wave of a level: who flies into which formation, and how they behave there.
struct LevelWave {
    std::string formationName;
    std::string waveName;
    std::vector<BehaviorType> waveBehaviors;
    BehaviorScript behaviorScript = BehaviorScript::MixedBalance;
    std::map<int, std::string> enemyBinds;   // by the formation's placeholders; "Empty" leaves the places free
    std::map<int, std::vector<std::string>> enemyMinions;   // of the enemy that is bound there
    bool swap = false;                                      // swinging enemies also change places
    bool evolveEnemy = false;                               // some enemies are replaced by stronger kinds
    bool dropPowerUp = false;                               // one comes as the wave starts
    std::string powerUpName;
    int enemySetIndex = 0;
    WaveType waveType = WaveType::Formation;
    bool timeLimiting = false;
    std::vector<std::string> powerupDropAts;   // "5,ItemShield": what the fifth kill of the wave leaves behind
    std::string additional = "{}";             // further tuning, a JSON object

    void VisitKeys(DesignKeys& key);
};

// An item that enemies of a level may leave behind.
struct LevelDropItem {
    std::string itemId;
    std::string itemName;   // of the pickup in the pool
    float dropRate = 0;     // its weight among the others
    int maxItemPerLevel = 0;
    bool useCustom = false;   // or else the drop item's own rate counts

    void VisitKeys(DesignKeys& key);
};

struct Level {
    std::vector<LevelWave> levelWaves;
    int levelNumber = 0;
    std::vector<LevelDropItem> levelDropItems;
    int hoarderCount = 0;   // waves with one hoarder each
    int hoarderAppearRatePerWave = 10;
    int levelGold = 0, levelReward = 0;   // the battle computes both
    float dropRateMod = 1;

    void VisitKeys(DesignKeys& key);
};
