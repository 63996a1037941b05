#pragma once

#include <string>
#include <vector>

#include "platform/scene/path.h"

class DesignKeys;

enum class EntryType { None, LeapEntry, CarrierEntry, InLoopEntry };

// A position in a formation and the path that its enemy takes to get there. Copy it before modifying it.
struct EnemySlot {
    int placeHolder = 0;           // key into LevelWave::enemyBinds
    std::vector<Vec2> enemyPath;   // local to the wave's container; ends at the slot
    float spawnDelay = 0;          // s, from the start of the wave
    float moveSpeed = 0;           // units/s
    Curve pathType = Curve::Straight;
    std::string slotId;   // row and column, "2.3"
    EntryType entryType = EntryType::None;
    std::string entryId = "-1";   // carrier and group, "0.1"
    int spawnCheckPointId = -1;   // index into Formation::spawnCheckPoints
    float floatSpeed = 0;         // units/s, down the screen

    void VisitKeys(DesignKeys& key);
};
