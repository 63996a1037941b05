#include "game/services/online/snapshot.h"

#include "game/data/game_data.h"
#include "game/data/save/supply_keeper.h"
#include "game/data/static.h"
#include "game/services/upcalls.h"
#include "platform/io/files.h"
#include "platform/io/save_files.h"

namespace snapshot {

namespace {

constexpr const char* shopFile = "shop_data.txt";

constexpr std::pair<const char*, int SaveCompare::*> summaryKeys[] = {{"mcl", &SaveCompare::maxCampainLevel},
                                                                      {"mchl", &SaveCompare::maxCampainHardLevel},
                                                                      {"g", &SaveCompare::gold},
                                                                      {"c", &SaveCompare::crystal},
                                                                      {"usc", &SaveCompare::shipUnlockedCount},
                                                                      {"tsul", &SaveCompare::totalShipUpgradeLevel},
                                                                      {"st", &SaveCompare::syncTime}};

// The quests and the shop are absent, empty or the text of a JSON object, which may be obfuscated.
std::string ReadPart(const Json& part) {
    if (!part.IsNull() && !part.IsString()) throw DataError("should be a string");
    if (part.AsString().empty()) return {};
    std::string text = Static::Decrypt(part.AsString());
    if (!Json::Parse(text).IsObject()) throw DataError("should be an object");
    return text;
}

}   // namespace

void Write(Json& snapshot) {
    snapshot.Set("pd", Save().GetPlayerDataJson());
    snapshot.Set("ps", Save().GetPlayerShipJson());
    snapshot.Set("pp", Save().GetPlayerProgressJson());
    snapshot.Set("pi", Save().GetPlayerInappJson());
    snapshot.Set("t", Save().GetTrackingJson());
    snapshot.Set("pt", Save().GetPilotTrainingJson());
    snapshot.Set("uq", upcall::questJson());
    SaveFiles::Flush();   // the shop's first write may still be queued
    for (const std::string& folder : {Static::strPathSavedDataNew(), Static::strPathSavedData()}) {
        if (!snapshot.Has("sd") && !IsFileMissing(folder + shopFile))
            snapshot.Set("sd", SaveLoad::LoadText(folder, shopFile));
    }
    SaveCompare summary = GetCurrentSaveCompare();
    summary.syncTime = Static::CurrentTimeInSecond();
    for (auto [key, field] : summaryKeys) snapshot.Set(key, summary.*field);
    snapshot.Set("di", summary.deviceId);
}

bool Restore(const Json& snapshot) {
    std::string quests;
    try {
        quests = ReadPart(snapshot["uq"]);
        ReadPart(snapshot["sd"]);
    } catch (const DataError& error) {
        LogError(std::string("cloud record of the quests or the shop: ") + error.what());
        return false;
    }
    if (!Save().RestoreSnapshot(snapshot)) return false;
    SupplyKeeper::Instance() = SupplyKeeper();
    upcall::replaceQuests(quests);
    if (snapshot.Has("sd")) SupplyKeeper::SaveText(snapshot["sd"].AsString());
    return true;
}

SaveCompare GetCurrentSaveCompare() {
    return {.maxCampainLevel = std::max(Save().GetMaxLevel() - 1, 0),
            .maxCampainHardLevel = std::max(Save().GetMaxHardLevel() - 1, 0),
            .gold = Save().Gold(),
            .crystal = Save().Crystal(),
            .shipUnlockedCount = Save().GetShipCount(),
            .totalShipUpgradeLevel = Save().GetTotalShipUpgradeLevels(),
            .syncTime = DataKeeper::LastSaveTime(),
            .deviceId = Static::GetDeviceId()};
}

SaveCompare GetOldSaveCompare(const Json& snapshot) {
    SaveCompare summary{.deviceId = snapshot["di"].AsString()};
    for (auto [key, field] : summaryKeys) summary.*field = Static::GetNodeIntValue(snapshot, key, 0);
    return summary;
}

}   // namespace snapshot
