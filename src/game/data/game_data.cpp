/*
 * Loads the design tables, keeps the user-data tree in memory and creates the player's keeper and
 * quests. Init replaces the tree with the one stored in ud.txt, while InitDataQuest builds a
 * keeper and then the quests. Pause and quit don't write the save directly: they call SaveSoon on
 * the keeper, and the beforeSave hook writes whatever is still pending. The user-data tree is
 * separate from this path and reaches the disk only through SaveUserData or ClearUserData.
 */
#include "game/data/game_data.h"

#include "game/data/config/ui_config.h"
#include "game/data/save/supply_keeper.h"
#include "game/data/static.h"
#include "game/data/upcalls.h"
#include "platform/base/log.h"
#include "platform/io/content.h"
#include "platform/io/preferences.h"
#include "platform/io/save_files.h"
#include "platform/scene/node.h"

namespace {

constexpr const char* userDataFile = "ud.txt";

}   // namespace

void GameData::LoadData() {
    if (dataLoaded) return;
    LoadLevelData();
    LoadDifficultScaling();
}

void GameData::LoadLevelData() {
    dropItems = SaveLoad::LoadDropItem();
    levels = SaveLoad::LoadLevel(false);
    hardLevels = SaveLoad::LoadLevel(true);
    formations = SaveLoad::LoadFormation();
    enemies = SaveLoad::LoadEnemy();
    paths = SaveLoad::LoadPath();
    ships = SaveLoad::LoadShip();
    drones = SaveLoad::LoadDrone();
    dataLoaded = true;
}

void GameData::LoadDifficultScaling() {
    LoadContent("Data/DifficultScaling", difficultScaling);
    bossScalings = SaveLoad::GetBossScaling();
    dataLoaded = true;
}

void GameData::Init() {
    UIConfig::Instance().Init();
    userData = Json::MakeObject();
    // The text is parsed into a local tree and moved into userData only once it is known to be an
    // object, so unusable text leaves the empty object from above in place.
    bool firstRun = !SaveLoad::LoadPlayerText(userDataFile, [this](const std::string& text) {
        Json tree = Json::Parse(text);
        if (!tree.IsObject()) throw DataError("should be an object");
        userData = std::move(tree);
    });
    // Set on every start, replacing the value that came with the file. It stays in memory until
    // SaveUserData runs.
    AddValue("isfirsttimeinit", firstRun ? 1 : 0);
}

void GameData::InitDataQuest() {
    datakeeper = std::make_unique<DataKeeper>();
    // The hook can be called after this object is gone, hence the check of self. It looks up
    // datakeeper at each call, so it also works with the new keeper when InitDataQuest runs again.
    Preferences::beforeSave = [self = Ref(this)] {
        if (self && self->datakeeper->IsSavePending()) self->datakeeper->SaveAllData();
    };
    SupplyKeeper::Instance() = SupplyKeeper();   // each save has its own shop
    InitQuest();
}

void GameData::InitQuest() { questkeeper = upcall::loadQuests(); }

int GameData::GetNodeIntValue(std::string_view key, int fallback) const {
    return Static::GetNodeIntValue(userData, key, fallback);
}
float GameData::GetNodeFloatValue(std::string_view key, float fallback) const {
    return Static::GetNodeFloatValue(userData, key, fallback);
}
bool GameData::GetNodeBoolValue(std::string_view key, bool fallback) const {
    return Static::GetNodeBoolValue(userData, key, fallback);
}
std::string GameData::GetNodeStringValue(std::string_view key, std::string_view fallback) const {
    return Static::GetNodeStringValue(userData, key, fallback);
}
bool GameData::NodeHasKey(std::string_view key) const { return Static::NodeHasKey(userData, key); }

void GameData::SaveUserData() const {
    SaveLoad::SaveText(Static::strPathSavedDataNew(), userDataFile, userData.Write());
}

void GameData::ClearUserData() {
    SaveFiles::Flush();   // or a journal that is still being written would follow
    Preferences::DeleteAll();
    userData = Json::MakeObject();
    SaveLoad::SaveText(Static::strPathSavedDataNew(), userDataFile, "");
    SaveLoad::SaveText(Static::strPathSavedDataNew(), "uq.txt", "");
    // Must come after the preferences are deleted, so that the new keeper isn't built while the
    // old ones still exist.
    InitDataQuest();
    datakeeper->ClearData();   // legacy save files may have been loaded
    // Replaces the quests that InitDataQuest loaded before ClearData ran.
    InitQuest();
}

// Covers the campaign table only, not hardLevels, and is empty until LoadLevelData has run.
std::vector<int> GameData::GetLevels() const {
    std::vector<int> numbers;
    for (const auto& [number, _] : levels) numbers.push_back(number);
    return numbers;
}

void GameData::OnPause(bool paused) {
    // Only the pause is skipped during an ad. The resume still clamps the timestamps and saves.
    if (paused && upcall::isShowingAd()) return;
    if (!paused && datakeeper) datakeeper->ClampTimestamps();
    SavePlayer();
}

void GameData::OnQuit() { SavePlayer(); }

void GameData::SavePlayer() {
    // At the start, this save may be waiting to be compared with the online one. Nobody has played since its last change.
    if (datakeeper && Scene::SceneName() != "StartingScene") datakeeper->SaveSoon();
}

COMPONENT(GameData)
