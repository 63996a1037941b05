#include "game/services/online/snapshot.h"

#include "game/data/game_data.h"
#include "game/data/save/supply_keeper.h"
#include "game/data/static.h"
#include "game/services/online/string_compressor.h"
#include "game/services/upcalls.h"
#include "platform/base/clock.h"
#include "platform/io/files.h"
#include "platform/io/save_files.h"

using CompressString::StringCompressor;

namespace snapshot {

namespace {

constexpr const char* shopFile = "shop_data.txt";
constexpr const char* utcOffsetKey = "so";   // s; "st" is in the local time of the device
// Every save writes it all again, and a service has 64 KB for a backup. A finished career has 45 KB, compressed 6 KB,
// with 8 KB for the quests and the shop.
constexpr size_t maxSize = 96 << 10, maxCompressedSize = 24 << 10, maxPartSize = 12 << 10;   // bytes

constexpr std::pair<const char*, std::string (DataKeeper::*)() const> records[] = {
    {"pd", &DataKeeper::GetPlayerDataJson},     {"ps", &DataKeeper::GetPlayerShipJson},
    {"pp", &DataKeeper::GetPlayerProgressJson}, {"pi", &DataKeeper::GetPlayerInappJson},
    {"t", &DataKeeper::GetTrackingJson},        {"pt", &DataKeeper::GetPilotTrainingJson}};

constexpr std::pair<const char*, int SaveCompare::*> summaryKeys[] = {{"mcl", &SaveCompare::maxCampainLevel},
                                                                      {"mchl", &SaveCompare::maxCampainHardLevel},
                                                                      {"g", &SaveCompare::gold},
                                                                      {"c", &SaveCompare::crystal},
                                                                      {"usc", &SaveCompare::shipUnlockedCount},
                                                                      {"tsul", &SaveCompare::totalShipUpgradeLevel},
                                                                      {"st", &SaveCompare::syncTime}};

// The quests and the shop are absent, empty or the text of a JSON object, which may be obfuscated. Larger ones than the
// game writes begin anew.
std::string ReadPart(const Json& part) {
    if (!part.IsNull() && !part.IsString()) throw DataError("should be a string");
    if (part.AsString().empty()) return {};
    std::string text = Static::Decrypt(part.AsString());
    if (!Json::Parse(text).IsObject()) throw DataError("should be an object");
    return text.size() <= maxPartSize ? text : "";
}

// The save that the snapshot holds, or nullopt if any part is unreadable.
std::optional<DataKeeper> Read(const Json& snapshot) {
    try {
        ReadPart(snapshot["uq"]);
        ReadPart(snapshot["sd"]);
    } catch (const DataError& error) {
        LogError(std::string("cloud record of the quests or the shop: ") + error.what());
        return {};
    }
    DataKeeper save = Save();
    if (!save.RestoreSnapshot(snapshot)) return {};
    std::string text;
    for (auto [key, write] : records) text += (save.*write)();
    // Cut down, not refused: a save just below the limit outgrows it as its player goes on.
    if (text.size() > maxSize || StringCompressor::CompressString(text).size() > maxCompressedSize)
        save.KeepEssentials();
    return save;
}

SaveCompare SummaryOf(const DataKeeper& save) {
    return {.maxCampainLevel = save.GetLevelMaxCurrent(false),
            .maxCampainHardLevel = save.GetLevelMaxCurrent(true),
            .gold = save.Gold(),
            .crystal = save.Crystal(),
            .shipUnlockedCount = save.GetShipCount(),
            .totalShipUpgradeLevel = save.GetTotalShipUpgradeLevels()};
}

}   // namespace

void Write(Json& snapshot) {
    for (auto [key, write] : records) snapshot.Set(key, (Save().*write)());
    snapshot.Set("uq", upcall::questJson());
    SaveFiles::Flush();   // the shop's first write may still be queued
    for (const std::string& folder : {Static::strPathSavedDataNew(), Static::strPathSavedData()}) {
        if (!snapshot.Has("sd") && !IsFileMissing(folder + shopFile))
            snapshot.Set("sd", SaveLoad::LoadText(folder, shopFile));
    }
    SaveCompare summary = GetCurrentSaveCompare();
    summary.syncTime = Static::CurrentTimeInSecond();
    // A device that goes on from this backup can't refund them.
    if (const auto [gold, crystals] = upcall::refundableFees(); gold > 0 || crystals > 0) {
        Json wallet = Json::Parse(snapshot["pd"].AsString());
        wallet.Set("gold", summary.gold += gold);
        wallet.Set("crystal", summary.crystal += crystals);
        snapshot.Set("pd", wallet.Write());
    }
    for (auto [key, field] : summaryKeys) snapshot.Set(key, summary.*field);
    snapshot.Set("di", summary.deviceId);
    snapshot.Set(utcOffsetKey, Clock::UtcOffset());
}

bool Restore(const Json& snapshot) {
    std::optional<DataKeeper> save = Read(snapshot);
    if (!save) return false;
    Save() = std::move(*save);
    Save().SaveAllData();
    SupplyKeeper::Instance() = SupplyKeeper();
    upcall::replaceQuests(ReadPart(snapshot["uq"]));
    const Json& shop = snapshot["sd"];
    if (snapshot.Has("sd")) SupplyKeeper::SaveText(ReadPart(shop).empty() ? "" : shop.AsString());
    return true;
}

SaveCompare GetCurrentSaveCompare() {
    SaveCompare summary = SummaryOf(Save());
    summary.syncTime = DataKeeper::LastSaveTime();
    summary.deviceId = Static::GetDeviceId();
    return summary;
}

std::optional<SaveCompare> GetOldSaveCompare(const Json& snapshot) {
    const std::optional<DataKeeper> save = Read(snapshot);
    if (!save) return {};
    SaveCompare summary = SummaryOf(*save);
    const int offset = Clock::UtcOffset();
    const int64_t time = int64_t{Static::GetNodeIntValue(snapshot, "st", 0)} + offset -
                         Static::GetNodeIntValue(snapshot, utcOffsetKey, offset);   // older games store none
    summary.syncTime = static_cast<int>(std::clamp<int64_t>(time, 0, Clock::Seconds()));
    summary.deviceId = snapshot["di"].AsString();
    return summary;
}

}   // namespace snapshot
