#pragma once

#include <map>

#include "game/data/levels/enemy_slot.h"
#include "game/data/levels/names.h"
#include "game/data/levels/obstacle_object.h"

// Stored by number, like the enums in names.h.
enum class FormationType { Formation, Free, Floating };
enum class FormationMovement { Idle, Swing, Swap, Circle };
enum class CarrierEntry { Portal, WormHole, Carrier };
enum class EntryLocation {
    TopRight,
    TopCenter,
    TopLeft,
    BotRight,
    BotCenter,
    BotLeft,
    RightCenter,
    LeftCenter,
};

// A portal or carrier that spawns groups of enemies, which then don't fly in along their own paths.
struct Entry {
    struct EntryGroup {
        float groupDelay = 0;        // s, from opening to the first enemy
        float enemySpawnDelay = 0;   // s, between enemies
    };

    CarrierEntry carrierEntryType = CarrierEntry::Portal;
    EntryLocation spawnLocationEnum = EntryLocation::TopRight;
    Vec2 startPosition, spawnPosition{0, 1};   // where it waits, where it opens
    bool useCustomPosition = false;
    float spawnDelay = 0;   // s, from the start of the wave
    float flySpeed = 0;
    std::vector<EntryGroup> entryGroups;
    std::string spawnCheckPointId;   // "-1": none

    void VisitKeys(DesignKeys& key);
};

// The arrangement that a wave's enemies fly into.
struct Formation {
    std::vector<EnemySlot> enemyList;
    float formationSpeed = 0;
    bool looping = false;   // free-flying enemies repeat their paths
    int columnCount = 0, rowCount = 0;
    float spacingX = 0;   // units, between two columns
    std::string formationName;
    WaveType waveType = WaveType::Formation;
    FormationType formationType = FormationType::Formation;
    FormationMovement fMovement = FormationMovement::Idle;   // once all enemies have arrived
    bool inTesting = false;                                  // excluded from generated waves
    std::map<std::string, Vec2> matrix;
    std::vector<ObstacleObject> obstacleObjects;
    std::vector<Entry> carrierEntries;
    std::vector<float> spawnCheckPoints;   // s, spawn delays for parts of a floating formation

    void VisitKeys(DesignKeys& key);
};
