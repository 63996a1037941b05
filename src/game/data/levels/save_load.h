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

// The files of the level design, Data/*.txt: each is a JSON list of records. The game reads them once at its start;
// the level editor also writes them. Every loader takes a text, or reads its own file when that is empty.
class SaveLoad {
public:
    static Table<int, Level> LoadLevel(bool isHardLevel, std::string_view json = {});
    static Table<std::string, Formation> LoadFormation(std::string_view json = {});
    static Table<std::string, PathData> LoadPath(std::string_view json = {});
    static Table<std::string, Enemy> LoadEnemy(std::string_view json = {});
    static Table<std::string, DropItem> LoadDropItem(std::string_view json = {});
    // By id, "Ship01"; the editor keeps them by name.
    static Table<std::string, ShipData> LoadShip(bool editorLoad = false, std::string_view json = {});
    static Table<DRONE_NAME, DroneData> LoadDrone(std::string_view json = {});
    static Json GetBossScaling();

    // For the level editor. Records take the place of those with the same key, new ones follow behind; drop items and
    // paths replace all that the file held. False if the file could not be written: it then holds what it held.
    static bool SaveLevel(const std::vector<Level>& levels, bool isHardLevel);   // by number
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

    // What only the level editor knows.
    static Table<std::string, MobSet> LoadMobSet(std::string_view json = {});
    static bool SaveMobSet(const std::vector<MobSet>& mobSets);
    static bool DeleteMobSet(const std::string& setName);
    static Table<std::string, LineUp> LoadCustomLine();
    static bool SaveCustomLine(const std::vector<LineUp>& lines);   // all that the file holds
    static bool DeleteCustomLine(const std::string& name);

    // The path is "/Data/".
    static std::string LoadJSON(std::string_view path, std::string_view fileName);
    static bool SaveJSONString(std::string_view path, std::string_view fileName, std::string_view json);

    // Where the level editor works: a project with its Resources/. None: the one that the game runs from.
    inline static std::string projectFolder;

    // The player's own files, each with one text; the folder ends with "/". An unreadable file is set aside and gives
    // the empty text, as a missing one does.
    static void SaveText(const std::string& path, const std::string& fileName, std::string_view text);
    static std::string LoadText(const std::string& path, const std::string& fileName);
    // Reads a file of the save folder, or else of the one of older versions, scrambled or not, and hands its text on.
    // False when there is none. If the reader throws a DataFault the file is set aside too.
    static bool LoadPlayerText(const std::string& fileName, const std::function<void(const std::string&)>& read);

    // What the operations for one kind of record are made of.
    enum class Twice { Fault, KeepFirst };   // what a second record with one key is
    template <class Key, class Record>
    static Table<Key, Record> LoadTable(std::string_view fileName, std::string_view json, Key Record::*key,
                                        Twice twice = Twice::Fault);
    template <class Key, class Record>
    static bool SaveTable(std::string_view fileName, const Table<Key, Record>& table);
    template <class Key, class Record>
    static bool Merge(std::string_view fileName, Table<Key, Record> table, const std::vector<Record>& records,
                      Key Record::*key);
    template <class Key, class Record>
    static bool Delete(std::string_view fileName, Table<Key, Record> table, const Key& key);

private:
    static void LoadEach(std::string_view fileName, std::string_view json,
                         const std::function<void(const Json&)>& take);
};

template <class Key, class Record>
Table<Key, Record> SaveLoad::LoadTable(std::string_view fileName, std::string_view json, Key Record::*key,
                                       Twice twice) {
    Table<Key, Record> table;
    LoadEach(fileName, json, [&](const Json& node) {
        Record record;
        ReadDesign(node, record);
        Key name = record.*key;
        if (table.Add(name, std::move(record)) || twice == Twice::KeepFirst) return;
        LogFault(std::string(fileName) + ": " + WriteDesign(name).Write() + " stands there twice");
    });
    return table;
}

template <class Key, class Record>
bool SaveLoad::SaveTable(std::string_view fileName, const Table<Key, Record>& table) {
    Json list = Json::MakeList();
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
