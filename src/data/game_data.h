#pragma once

#include "data/names.h"
#include "level/difficulty.h"
#include "level/save_load.h"
#include "platform/scene/component.h"

// The root of what the game knows: level design and difficulty, read once and then only read from. The first scene
// holds it; it stays when that goes.
class GameData : public Component {
public:
    // None before the first scene has made it.
    static GameData* Instance() { return instance; }

    // Reads all level design. Does so once.
    void LoadData();
    void LoadLevelData();
    void LoadDifficultScaling();

    FormulaType formulaType = FormulaType::HighInflation;   // of the gold
    FormulaType upgradeType = FormulaType::Low;
    Table<int, Level> levels, hardLevels;
    Table<std::string, Enemy> enemies;
    Table<std::string, DropItem> dropItems;
    Table<std::string, ShipData> ships;   // by ShipData::KeyOf
    Table<DRONE_NAME, DroneData> drones;
    Json bossScalings;
    DifficultScaling difficultScaling;
    bool dataLoaded = false;

    void Created() override;

private:
    static inline Ref<GameData> instance;
    AUTHORED(Component)
};
