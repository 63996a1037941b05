/*
 * Loads the design files into keyed tables and writes them back for the editor. Loading goes
 * through LoadEach, which takes the given text or the file and hands over one record at a time.
 * Most saves and deletions load the current table, change it and rewrite the whole file through
 * SaveJSONString, which refuses to replace a file that doesn't parse. Both directions follow
 * projectFolder, so it must be set before the editor's first load and stay the same until the
 * save.
 */
#include "game/data/levels/save_load.h"

#include "platform/io/files.h"
#include "platform/io/resources.h"

namespace {

constexpr const char* formationFile = "formations.txt";
constexpr const char* pathFile = "paths.txt";
constexpr const char* mobSetFile = "mobsets.txt";
constexpr const char* lineUpFile = "customline.txt";
constexpr const char* enemyFile = "enemies.txt";
constexpr const char* dropItemFile = "dropitems.txt";
constexpr const char* shipFile = "ships.txt";
constexpr const char* droneFile = "drones.txt";

const char* LevelFile(bool hard) { return hard ? "hardlevels.txt" : "levels.txt"; }

std::string ResourceFolder() {
    if (!SaveLoad::projectFolder.empty()) return SaveLoad::projectFolder + "/Resources";
    // Going up twice from Resources/Data/levels.txt gives the Resources folder, to which callers
    // append "/Data/" and a file name.
    return FindResource("Data/levels.txt").parent_path().parent_path().string();
}

bool CanReadWhole(const std::string& file) {
    std::optional<std::string> text = ReadFile(file);
    try {
        // Parses with a visitor that does nothing, just to see whether DataError is thrown. An
        // empty file passes, as it has no records to lose.
        if (text && !text->empty()) Json::ParseEach(*text, [](const Json&) {});
        return text.has_value();
    } catch (const DataError&) {
        return false;
    }
}

}   // namespace

Table<int, Level> SaveLoad::LoadLevel(bool isHardLevel, std::string_view json) {
    return LoadTable(LevelFile(isHardLevel), json, &Level::levelNumber);
}

Table<std::string, Formation> SaveLoad::LoadFormation(std::string_view json) {
    return LoadTable(formationFile, json, &Formation::formationName);
}

Table<std::string, PathData> SaveLoad::LoadPath(std::string_view json) {
    return LoadTable(pathFile, json, &PathData::name);
}

Table<std::string, MobSet> SaveLoad::LoadMobSet(std::string_view json) {
    return LoadTable(mobSetFile, json, &MobSet::setName);
}

Table<std::string, Enemy> SaveLoad::LoadEnemy(std::string_view json) {
    // The first record wins under either duplicate policy; KeepFirst only stops LoadTable from
    // logging an error.
    return LoadTable(enemyFile, json, &Enemy::enemyName, OnDuplicate::KeepFirst);
}

Table<std::string, DropItem> SaveLoad::LoadDropItem(std::string_view json) {
    return LoadTable(dropItemFile, json, &DropItem::itemId);
}

Table<std::string, ShipData> SaveLoad::LoadShip(bool editorLoad, std::string_view json) {
    // The key chosen here decides which records count as the same, so whoever changes the table
    // must use the same one.
    if (editorLoad) return LoadTable(shipFile, json, &ShipData::shipName, OnDuplicate::KeepFirst);
    return LoadTable(shipFile, json, &ShipData::shipId);
}

Table<DRONE_NAME, DroneData> SaveLoad::LoadDrone(std::string_view json) {
    return LoadTable(droneFile, json, &DroneData::droneName);
}

Json SaveLoad::GetBossScaling() {
    Json list = Json::MakeArray();
    // The empty text makes LoadEach read the file. If that is missing, the result is an empty
    // array.
    LoadEach("bossscaling.txt", {}, [&](const Json& boss) { list.Add(boss); });
    return list;
}

bool SaveLoad::SaveLevel(const std::vector<Level>& levels, bool isHardLevel) {
    Table<int, Level> table = LoadLevel(isHardLevel);
    for (const Level& level : levels) table.Put(level.levelNumber, level);
    // A Table keeps insertion order, so a new level would land at the end; the map sorts by
    // number. Saving 3 and 5 into a file with 1, 2 and 5 gives 1, 2, 3, 5, with 5 replaced.
    std::map<int, Level> sorted(table.begin(), table.end());
    Json list = Json::MakeArray();
    for (const auto& [_, level] : sorted) list.Add(WriteDesign(level));
    return SaveJSONString("/Data/", LevelFile(isHardLevel), list.Write());
}

bool SaveLoad::SaveFormation(const std::vector<Formation>& formations) {
    return Merge(formationFile, LoadFormation(), formations, &Formation::formationName);
}

bool SaveLoad::SavePath(const std::vector<PathData>& paths) {
    return SaveJSONString("/Data/", pathFile, WriteDesign(paths).Write());
}

bool SaveLoad::SaveMobSet(const std::vector<MobSet>& mobSets) {
    return Merge(mobSetFile, LoadMobSet(), mobSets, &MobSet::setName);
}

bool SaveLoad::SaveEnemy(const std::vector<Enemy>& enemies) {
    return Merge(enemyFile, LoadEnemy(), enemies, &Enemy::enemyName);
}

bool SaveLoad::SaveShip(const std::vector<ShipData>& ships, bool editorSave) {
    // The flag selects both the table's key and the member that Merge looks up. If they differed,
    // existing ships would not be found and would be appended again.
    return Merge(shipFile, LoadShip(editorSave), ships, editorSave ? &ShipData::shipName : &ShipData::shipId);
}

bool SaveLoad::SaveDrone(const std::vector<DroneData>& drones) {
    return Merge(droneFile, LoadDrone(), drones, &DroneData::droneName);
}

bool SaveLoad::SaveDropItem(const std::vector<DropItem>& dropItems) {
    return SaveJSONString("/Data/", dropItemFile, WriteDesign(dropItems).Write());
}

bool SaveLoad::DeleteLevel(int levelNumber, bool isHardLevel) {
    // Only this record goes; later levels keep their numbers. An unknown number counts as success
    // and leaves the file unwritten.
    return Delete(LevelFile(isHardLevel), LoadLevel(isHardLevel), levelNumber);
}

bool SaveLoad::DeleteFormation(const std::string& formationName) {
    return Delete(formationFile, LoadFormation(), formationName);
}
bool SaveLoad::DeleteMobSet(const std::string& setName) { return Delete(mobSetFile, LoadMobSet(), setName); }
bool SaveLoad::DeleteEnemy(const std::string& enemyName) { return Delete(enemyFile, LoadEnemy(), enemyName); }
// Needs the editor's table, which is keyed by name; the default one is keyed by id.
bool SaveLoad::DeleteShip(const std::string& shipName) { return Delete(shipFile, LoadShip(true), shipName); }
bool SaveLoad::DeleteDrone(DRONE_NAME droneName) { return Delete(droneFile, LoadDrone(), droneName); }

Table<std::string, LineUp> SaveLoad::LoadCustomLine() { return LoadTable(lineUpFile, {}, &LineUp::lineName); }

bool SaveLoad::SaveCustomLine(const std::vector<LineUp>& lines) {
    return SaveJSONString("/Data/", lineUpFile, WriteDesign(lines).Write());
}

bool SaveLoad::DeleteCustomLine(const std::string& name) { return Delete(lineUpFile, LoadCustomLine(), name); }

std::string SaveLoad::LoadJSON(std::string_view path, std::string_view fileName) {
    std::string name = std::string(path) + std::string(fileName);
    // The path must start with a slash: it joins the name to the project's resource folder, while
    // FindResource gets the relative form, "Data/levels.txt".
    auto text = ReadFile(projectFolder.empty() ? FindResource(name.substr(1)).string() : ResourceFolder() + name);
    if (!text) LogError(name.substr(1) + ": level-design file is missing");
    // A missing file is logged and then looks like an empty one, so loaders return an empty table.
    return text.value_or("");
}

bool SaveLoad::SaveJSONString(std::string_view path, std::string_view fileName, std::string_view json) {
    std::string file = ResourceFolder() + std::string(path) + std::string(fileName);
    // Must run before the write. The caller's table was loaded from this same file, and after a
    // parse error it may lack records that are still in there. A file that doesn't exist yet is
    // simply created.
    if (!IsFileMissing(file) && !CanReadWhole(file)) {
        LogError(std::string(fileName) + ": not saved, because the records that could not be read would be lost");
        return false;
    }
    return WriteFile(file, std::string(json) + "\n");
}

void SaveLoad::LoadEach(std::string_view fileName, std::string_view json,
                        const std::function<void(const Json&)>& visit) {
    std::string text = json.empty() ? LoadJSON("/Data/", fileName) : std::string(json);
    // Empty text means no records, so it never reaches the parser.
    if (text.empty()) return;
    try {
        Json::ParseEach(text, visit);
    } catch (const DataError& error) {
        // The error stops here, so a loader still returns the records that it added before it.
        LogError(std::string(fileName) + ": " + error.what());
    }
}
