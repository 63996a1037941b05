#pragma once

#include <memory>

#include "game/data/levels/difficulty.h"
#include "game/data/levels/save_load.h"
#include "game/data/names.h"
#include "game/data/save/data_keeper.h"
#include "game/session/quests/quest_keeper.h"
#include "platform/scene/component.h"

// The root of what the game knows: level design and difficulty, read once and then only read from, and what belongs to
// the player. The first scene holds it; it stays when that goes, and saves when the game is paused or left.
class GameData : public Component {
public:
    // None before the first scene has made it.
    static GameData* Instance() { return instance; }

    // First of all: reads the designers' tables and the user-data tree.
    void Init();
    // Reads all level design. Does so once.
    void LoadData();
    void LoadLevelData();
    void LoadDifficultScaling();
    // Loads the player's save and quests, or begins new ones.
    void InitDataQuest();
    void InitQuest();

    // None before InitDataQuest.
    DataKeeper* dataKeeper() const { return datakeeper.get(); }
    QuestKeeper* questKeeper() const { return questkeeper.get(); }

    // The user-data tree: numbers and texts under keys, for records that need no form of their own. Missing, null,
    // false and empty values give the other one. It is stored by SaveUserData only.
    void AddValue(std::string_view key, Json value) { userData.Set(key, std::move(value)); }
    int GetNodeIntValue(std::string_view key, int otherwise) const;
    float GetNodeFloatValue(std::string_view key, float otherwise) const;
    bool GetNodeBoolValue(std::string_view key, bool otherwise) const;
    std::string GetNodeStringValue(std::string_view key, std::string_view otherwise) const;
    bool NodeHasKey(std::string_view key) const;
    using Component::GetNode;
    const Json& GetNode(std::string_view key) const { return userData[key]; }
    void SaveUserData() const;

    // For developers: the player begins anew, without any preference.
    void ClearUserData();

    std::vector<int> GetLevels() const;   // their numbers

    FormulaType formulaType = FormulaType::HighInflation;   // of the gold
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

    void Created() override;
    void LateFrame() override;
    void Paused(bool paused) override;
    void Quitting() override;

private:
    void SavePlayer();

    static inline Ref<GameData> instance;
    Json userData = Json::MakeObject();
    std::unique_ptr<DataKeeper> datakeeper;
    std::unique_ptr<QuestKeeper> questkeeper;
    AUTHORED(Component)
};
