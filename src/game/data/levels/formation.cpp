/*
 * Reads and writes formations with their slots and carrier entries. Positions are rounded only on
 * the way out, always in a copy, so saving leaves the formation in memory at full precision.
 */
#include "game/data/levels/formation.h"

#include "game/data/levels/design_keys.h"

namespace {

// The files store positions to a thousandth of a unit.
Vec2 Rounded(Vec2 point) {
    // Scales in double to keep float error out of the rounding: 1.23456 becomes 1.235.
    auto rounded = [](float value) { return static_cast<float>(std::nearbyint(double{value} * 1000) / 1000); };
    return {rounded(point.x), rounded(point.y)};
}

void VisitPosition(DesignKeys& key, const char* name, Vec2& position) {
    Vec2 rounded = Rounded(position);
    // Reading has to fill the real field, while writing takes the rounded copy.
    key(name, key.IsReading() ? position : rounded);
}

}   // namespace

void EnemySlot::VisitKeys(DesignKeys& key) {
    std::string number = std::to_string(placeHolder);
    // Written as text but held as an int. Reading accepts either form.
    if (key.IsReading()) key("ph", placeHolder);
    else key("ph", number);
    std::vector<Vec2> path = enemyPath;
    for (Vec2& point : path) point = Rounded(point);
    key("ep", key.IsReading() ? enemyPath : path);
    key("sd", spawnDelay);
    key("ms", moveSpeed);
    key("pt", pathType);
    key("si", slotId);
    key("et", entryType);
    key("ei", entryId);
    // A missing key reads as an empty string, so the default has to be put back.
    if (entryId.empty()) entryId = "-1";
    key("spi", spawnCheckPointId);
    key("fs", floatSpeed);
}

void Entry::VisitKeys(DesignKeys& key) {
    key("cet", carrierEntryType);
    key("sle", spawnLocationEnum);
    VisitPosition(key, "stp", startPosition);
    VisitPosition(key, "spp", spawnPosition);
    key.Flag("ucp", useCustomPosition);
    key("sd", spawnDelay);
    key("fs", flySpeed);
    key("sid", spawnCheckPointId);
    // Each group is stored as a bare pair, [groupDelay, enemySpawnDelay], so the order of the two
    // numbers matters.
    std::vector<std::array<float, 2>> groups;
    for (const EntryGroup& group : entryGroups) groups.push_back({group.groupDelay, group.enemySpawnDelay});
    key("eg", groups);
    // When writing, the groups are already in place. Only reading has to rebuild them from the
    // pairs.
    if (!key.IsReading()) return;
    entryGroups.clear();
    for (const auto& [groupDelay, enemySpawnDelay] : groups) entryGroups.push_back({groupDelay, enemySpawnDelay});
}

void Formation::VisitKeys(DesignKeys& key) {
    key("el", enemyList);
    key("fs", formationSpeed);
    key.Flag("lo", looping);
    key("cc", columnCount);
    key("rc", rowCount);
    key("n", formationName);
    key("wt", waveType);
    key("fm", fMovement);
    auto positions = matrix;
    for (auto& [_, position] : positions) position = Rounded(position);
    key("mt", key.IsReading() ? matrix : positions);
    key("sx", spacingX);
    key("it", inTesting);
    key("ea", carrierEntries);
    key("ft", formationType);
    // Depends on formationType, so "ft" has to be visited first. Other types neither read nor
    // write checkpoints.
    if (formationType == FormationType::Floating) key("sp", spawnCheckPoints);
    key("oa", obstacleObjects);
}
