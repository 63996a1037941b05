#pragma once

#include <string>
#include <vector>

#include "platform/scene/path.h"

class DesignKeys;

enum class EntryType { None, LeapEntry, CarrierEntry, InLoopEntry };

// A place in a formation, and how the enemy that takes it gets there. Who changes one works on a copy.
struct EnemySlot {
    int placeHolder = 0;           // what a wave binds an enemy to
    std::vector<Vec2> enemyPath;   // within the wave's container; its last point is the place
    float spawnDelay = 0;          // s, from the start of the wave
    float moveSpeed = 0;           // units/s
    Curve pathType = Curve::Straight;
    std::string slotId;   // row and column, "2.3"
    EntryType entryType = EntryType::None;
    std::string entryId = "-1";   // carrier and group, "0.1"
    int spawnCheckPointId = -1;   // of the formation's check points
    float floatSpeed = 0;         // units/s, down the screen

    void VisitKeys(DesignKeys& key);
};
