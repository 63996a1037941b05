#pragma once

#include <map>

#include "game/battle/enemies/hazards/obstacle_object.h"
#include "game/data/levels/enemy_slot.h"
#include "game/data/levels/names.h"

// Stored by number, as the names in names.h.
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

// Something that brings groups of enemies in, instead of letting each come by its own way.
struct Entry {
    struct EntryGroup {
        float groupDelay = 0;        // s, from the opening to the first enemy
        float enemySpawnDelay = 0;   // s, from one to the next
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

// What a wave's enemies fly into.
struct Formation {
    std::vector<EnemySlot> enemyList;
    float formationSpeed = 0;
    bool looping = false;   // those of a free flight fly their ways again and again
    int columnCount = 0, rowCount = 0;
    float spacingX = 0;   // units, between two columns
    std::string formationName;
    WaveType waveType = WaveType::Formation;
    FormationType formationType = FormationType::Formation;
    FormationMovement fMovement = FormationMovement::Idle;   // once all are in place
    bool inTesting = false;                                  // not for generated waves
    std::map<std::string, Vec2> matrix;
    std::vector<ObstacleObject> obstacleObjects;
    std::vector<Entry> carrierEntries;
    std::vector<float> spawnCheckPoints;   // s, by which parts of a floating formation come later

    void VisitKeys(DesignKeys& key);
};
