#pragma once

#include <memory>

#include "game/core/singleton.h"
#include "game/data/levels/difficulty.h"
#include "game/data/levels/save_load.h"
#include "game/data/names.h"
#include "game/data/save/data_keeper.h"
#include "platform/scene/component.h"

class QuestKeeper;

// Owns the game's data: level design and difficulty (read-only once loaded) and the player's save. Created by the first
// scene and kept across scenes; saves on pause and on quit.
class GameData : public SceneSingleton<GameData> {
public:
    // Call first. Loads the config tables and the user-data tree.
    void Init();
    // Loads all level design; later calls do nothing.
    void LoadData();
    void LoadLevelData();
    void LoadDifficultScaling();
    // Loads the player's save and quests, or creates new ones.
    void InitDataQuest();
    void InitQuest();

    // Null before InitDataQuest.
    DataKeeper* dataKeeper() const { return datakeeper.get(); }
    QuestKeeper* questKeeper() const { return questkeeper.get(); }

    // The user-data tree: a key-value store for data without a record type of its own. Missing, null, false and empty
    // values return the fallback. Only SaveUserData writes it to disk.
    void AddValue(std::string_view key, Json value) { userData.Set(key, std::move(value)); }
    int GetNodeIntValue(std::string_view key, int fallback) const;
    float GetNodeFloatValue(std::string_view key, float fallback) const;
    bool GetNodeBoolValue(std::string_view key, bool fallback) const;
    std::string GetNodeStringValue(std::string_view key, std::string_view fallback) const;
    bool NodeHasKey(std::string_view key) const;
    using Component::GetNode;
    const Json& GetNode(std::string_view key) const { return userData[key]; }
    void SaveUserData() const;

    // For development: resets the save and all preferences.
    void ClearUserData();

    std::vector<int> GetLevels() const;   // level numbers

    FormulaType formulaType = FormulaType::HighInflation;   // gold formula
    FormulaType upgradeType = FormulaType::Low;
    Table<int, Level> levels, hardLevels;
    Table<std::string, Formation> formations;
    Table<std::string, PathData> paths;
    Table<std::string, Enemy> enemies;
    Table<std::string, DropItem> dropItems;
    Table<std::string, ShipData> ships;   // by ShipData::KeyOf
    Table<DRONE_NAME, DroneData> drones;
    Json bossScalings;
    DifficultScaling difficultScaling;
    bool dataLoaded = false;

    void OnCreate() override { KeepFirstInstance(); }
    void OnPause(bool paused) override;
    void OnQuit() override;

private:
    void SavePlayer();

    Json userData = Json::MakeObject();
    std::unique_ptr<DataKeeper> datakeeper;
    std::shared_ptr<QuestKeeper> questkeeper;   // unique_ptr would need the complete type
    PROPERTIES(SceneSingleton)
};

// The player's save and quests, for code that only runs once they are loaded.
inline DataKeeper& Save() { return *GameData::Instance()->dataKeeper(); }
inline QuestKeeper& Quests() { return *GameData::Instance()->questKeeper(); }
// Null until then.
inline DataKeeper* LoadedSave() { return GameData::Instance() ? GameData::Instance()->dataKeeper() : nullptr; }
