#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/data/levels/names.h"

class DesignKeys;

// One wave of a level: its enemies, their formation and their behaviour.
struct LevelWave {
    std::string formationName;
    std::string waveName;
    std::vector<BehaviorType> waveBehaviors;
    BehaviorScript behaviorScript = BehaviorScript::MixedBalance;
    std::map<int, std::string> enemyBinds;                  // by placeholder; "Empty" leaves those slots unfilled
    std::map<int, std::vector<std::string>> enemyMinions;   // by placeholder
    bool swap = false;                                      // swinging enemies also swap slots
    bool evolveEnemy = false;                               // some enemies are replaced by stronger types
    bool dropPowerUp = false;                               // at the start of the wave
    std::string powerUpName;
    int enemySetIndex = 0;
    WaveType waveType = WaveType::Formation;
    bool timeLimiting = false;
    std::vector<std::string> powerupDropAts;   // "5,ItemShield": the wave's fifth kill drops a shield
    std::string additional = "{}";             // extra tuning, as a JSON object

    void VisitKeys(DesignKeys& key);
};

// An item that a level's enemies can drop.
struct LevelDropItem {
    std::string itemId;
    std::string itemName;   // the pickup's pool key
    float dropRate = 0;     // relative weight
    int maxItemPerLevel = 0;
    bool useCustom = false;   // if false, DropItem::itemDropRate applies

    void VisitKeys(DesignKeys& key);
};

struct Level {
    std::vector<LevelWave> levelWaves;
    int levelNumber = 0;
    std::vector<LevelDropItem> levelDropItems;
    int hoarderCount = 0;   // number of waves that contain a hoarder
    int hoarderAppearRatePerWave = 10;
    int levelGold = 0, levelReward = 0;   // the battle computes both
    float dropRateMod = 1;

    void VisitKeys(DesignKeys& key);
};
