/*
 * Maps flight paths and editor presets to design-file keys, and moves a path to a given start.
 */
#include "game/data/levels/paths.h"

#include "game/data/levels/design_keys.h"

std::vector<Vec2> PathData::StartingAt(Vec2 start) const {
    std::vector<Vec2> points = path;
    // Subtracts the first point of the untouched member, since the copy's own first point changes
    // in the first pass.
    for (Vec2& point : points) point += start - path.front();
    return points;
}

void PathData::VisitKeys(DesignKeys& key) {
    key("n", name);
    key("pth", path);
    key("ea", ease);
    key("pt", pathType);
}

void MobSet::VisitKeys(DesignKeys& key) {
    key("n", setName);
    key("b", enemyBinds);
}

void LineUp::VisitKeys(DesignKeys& key) {
    key("n", lineName);
    key("pn", pointNames);
    key("sp", startPos);
    key("ep", endPos);
    key("mt", matrix);
}
