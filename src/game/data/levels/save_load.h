#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "game/data/levels/definitions.h"
#include "game/data/levels/design_keys.h"
#include "game/data/levels/formation.h"
#include "game/data/levels/level.h"
#include "game/data/levels/paths.h"
#include "game/data/levels/table.h"
#include "platform/base/log.h"

// Reads and writes the level-design files, Data/*.txt, each a JSON list of records. The game reads them once at
// startup; the level editor also writes them. Each loader parses `json`, or its own file if that is empty.
class SaveLoad {
public:
    static Table<int, Level> LoadLevel(bool isHardLevel, std::string_view json = {});
    static Table<std::string, Formation> LoadFormation(std::string_view json = {});
    static Table<std::string, PathData> LoadPath(std::string_view json = {});
    static Table<std::string, Enemy> LoadEnemy(std::string_view json = {});
    static Table<std::string, DropItem> LoadDropItem(std::string_view json = {});
    // Keyed by id ("Ship01"), or by name for the editor.
    static Table<std::string, ShipData> LoadShip(bool editorLoad = false, std::string_view json = {});
    static Table<DRONE_NAME, DroneData> LoadDrone(std::string_view json = {});
    static Json GetBossScaling();

    // For the level editor. Records replace those with the same key and new ones are appended; drop items and paths
    // replace the whole file. Returns false, leaving the file unchanged, if it can't be written.
    static bool SaveLevel(const std::vector<Level>& levels, bool isHardLevel);   // sorted by number
    static bool SaveFormation(const std::vector<Formation>& formations);
    static bool SavePath(const std::vector<PathData>& paths);
    static bool SaveEnemy(const std::vector<Enemy>& enemies);
    static bool SaveShip(const std::vector<ShipData>& ships, bool editorSave);
    static bool SaveDrone(const std::vector<DroneData>& drones);
    static bool SaveDropItem(const std::vector<DropItem>& dropItems);
    static bool DeleteLevel(int levelNumber, bool isHardLevel);
    static bool DeleteFormation(const std::string& formationName);
    static bool DeleteEnemy(const std::string& enemyName);
    static bool DeleteShip(const std::string& shipName);
    static bool DeleteDrone(DRONE_NAME droneName);

    // Editor-only data.
    static Table<std::string, MobSet> LoadMobSet(std::string_view json = {});
    static bool SaveMobSet(const std::vector<MobSet>& mobSets);
    static bool DeleteMobSet(const std::string& setName);
    static Table<std::string, LineUp> LoadCustomLine();
    static bool SaveCustomLine(const std::vector<LineUp>& lines);   // replaces the whole file
    static bool DeleteCustomLine(const std::string& name);

    // The path is "/Data/".
    static std::string LoadJSON(std::string_view path, std::string_view fileName);
    static bool SaveJSONString(std::string_view path, std::string_view fileName, std::string_view json);

    // The project folder (containing Resources/) that the level editor works in. Empty means the running game's.
    inline static std::string projectFolder;

    // The player's save files, each holding one string; `path` ends with "/". A missing or unreadable file loads as an
    // empty string, and an unreadable one is moved aside.
    static void SaveText(const std::string& path, const std::string& fileName, std::string_view text);
    static std::string LoadText(const std::string& path, const std::string& fileName);
    // Passes the unscrambled contents of a file in the save folder (or the legacy one) to `read`. Returns false if
    // there is no usable file. If `read` throws DataError, the file is moved aside.
    static bool LoadPlayerText(const std::string& fileName, const std::function<void(const std::string&)>& read);

    // Generic building blocks for the functions above.
    enum class OnDuplicate { Error, KeepFirst };   // how to handle a duplicate key
    template <class Key, class Record>
    static Table<Key, Record> LoadTable(std::string_view fileName, std::string_view json, Key Record::*key,
                                        OnDuplicate onDuplicate = OnDuplicate::Error);
    template <class Key, class Record>
    static bool SaveTable(std::string_view fileName, const Table<Key, Record>& table);
    template <class Key, class Record>
    static bool Merge(std::string_view fileName, Table<Key, Record> table, const std::vector<Record>& records,
                      Key Record::*key);
    template <class Key, class Record>
    static bool Delete(std::string_view fileName, Table<Key, Record> table, const Key& key);

private:
    static void LoadEach(std::string_view fileName, std::string_view json,
                         const std::function<void(const Json&)>& visit);
};

template <class Key, class Record>
Table<Key, Record> SaveLoad::LoadTable(std::string_view fileName, std::string_view json, Key Record::*key,
                                       OnDuplicate onDuplicate) {
    Table<Key, Record> table;
    LoadEach(fileName, json, [&](const Json& node) {
        Record record;
        ReadDesign(node, record);
        Key name = record.*key;
        if (table.Add(name, std::move(record)) || onDuplicate == OnDuplicate::KeepFirst) return;
        LogError(std::string(fileName) + ": duplicate key " + WriteDesign(name).Write());
    });
    return table;
}

template <class Key, class Record>
bool SaveLoad::SaveTable(std::string_view fileName, const Table<Key, Record>& table) {
    Json list = Json::MakeArray();
    for (const auto& [_, record] : table) list.Add(WriteDesign(record));
    return SaveJSONString("/Data/", fileName, list.Write());
}

template <class Key, class Record>
bool SaveLoad::Merge(std::string_view fileName, Table<Key, Record> table, const std::vector<Record>& records,
                     Key Record::*key) {
    for (const Record& record : records) table.Put(record.*key, record);
    return SaveTable(fileName, table);
}

template <class Key, class Record>
bool SaveLoad::Delete(std::string_view fileName, Table<Key, Record> table, const Key& key) {
    return !table.Remove(key) || SaveTable(fileName, table);
}
