#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/scene/path.h"

class DesignKeys;

// A named flight path for minibosses and bosses, relative to their current position.
struct PathData {
    std::string name;
    std::vector<Vec2> path;
    int ease = 0;
    Curve pathType = Curve::Straight;

    // Returns the path translated to begin at `start`.
    std::vector<Vec2> StartingAt(Vec2 start) const;

    void VisitKeys(DesignKeys& key);
};

// A level editor preset that binds enemies to a formation's placeholders.
struct MobSet {
    std::string setName;
    std::map<int, std::string> enemyBinds{{0, "Worker1"},   {1, "Worker1"},   {2, "Worker2"},  {3, "Worker3"},
                                          {4, "Tanker"},    {5, "Shooter"},   {6, "Diver"},    {11, "MeteorL"},
                                          {12, "MeteorM1"}, {13, "MeteorS1"}, {35, "Stalker"}, {36, "Stalker"},
                                          {37, "Stalker"}};

    void VisitKeys(DesignKeys& key);
};

// A level editor preset of positions: a row, an arc, a ring.
struct LineUp {
    std::string lineName;
    std::vector<std::string> pointNames;
    std::vector<Vec2> startPos, endPos;
    std::map<std::string, Vec2> matrix;

    void VisitKeys(DesignKeys& key);
};
