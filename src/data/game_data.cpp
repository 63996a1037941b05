#include "data/game_data.h"

#include "platform/scene/node.h"
#include "platform/storage/content.h"

void GameData::Created() {
    if (instance && instance != this) return GetNode()->Destroy();
    instance = this;
    GetNode()->KeepAcrossScenes();
}

void GameData::LoadData() {
    if (dataLoaded) return;
    LoadLevelData();
    LoadDifficultScaling();
}

void GameData::LoadLevelData() {
    dropItems = SaveLoad::LoadDropItem();
    levels = SaveLoad::LoadLevel(false);
    hardLevels = SaveLoad::LoadLevel(true);
    enemies = SaveLoad::LoadEnemy();
    ships = SaveLoad::LoadShip();
    drones = SaveLoad::LoadDrone();
    dataLoaded = true;
}

void GameData::LoadDifficultScaling() {
    LoadContent("Data/DifficultScaling", difficultScaling);
    bossScalings = SaveLoad::GetBossScaling();
    dataLoaded = true;
}

COMPONENT(GameData)
