#include "game/data/save/data_keeper.h"

#include "game/data/game_data.h"
#include "game/data/save/save_repair.h"
#include "game/data/static.h"
#include "platform/base/clock.h"
#include "platform/base/log.h"
#include "platform/io/content.h"
#include "platform/io/files.h"
#include "platform/io/preferences.h"
#include "platform/io/save_files.h"
#include "platform/io/text_container.h"

namespace {

// Preference keys of the records.
constexpr const char* playerDataSlot = "00";
constexpr const char* playerShipSlot = "01";
constexpr const char* playerProgressSlot = "02";
constexpr const char* playerInappSlot = "03";
constexpr const char* trackingDataSlot = "04";
constexpr const char* pilotTrainingSlot = "05";
constexpr const char* dynamicDifficultySlot = "06";

// Older versions stored each record in its own file; fall back to that if the preference is missing.
std::string LoadText(const std::string& slot) {
    if (Preferences::Has(slot)) return Preferences::Get(slot, Preferences::GetJson(slot));
    std::string file = Static::strPathSavedRDataNew() + slot;
    if (IsFileMissing(file)) file = Static::strPathSavedRData() + slot;
    std::optional<std::string> bytes = ReadFile(file);
    if (!bytes && !IsFileMissing(file)) SaveFiles::Protect(DataFolder());   // or defaults would hide it for good
    return bytes ? UnpackText(*bytes).value_or(*bytes) : "";
}

bool IsEmptyRecord(std::string_view text) { return text.empty() || text == "null" || text == "Null"; }

// Logs an error and returns nullopt if any part can't be parsed.
template <class Saved>
std::optional<Saved> ReadSaved(const std::string& source, const std::string& text) {
    try {
        Saved record;
        Reader reader(source);
        reader.allowsUnknownEnums = true;   // one unknown drone must not cost the whole record
        ReadValue(SanitizeSavedJson(Json::Parse(Static::Decrypt(text))), record, reader);
        if (!reader.Errors().empty()) return {};
        Repair(record);
        return record;
    } catch (const DataError& error) {
        LogError(source + ": " + error.what());
        return {};
    }
}

// Keeps a damaged record under a key of its own.
void Quarantine(const std::string& slot, const std::string& text) {
    std::string key = slot + ".damaged";
    for (int number = 2; Preferences::Has(key); ++number) key = slot + ".damaged" + std::to_string(number);
    Preferences::Set(key, text);
    Preferences::Set(saveLostKey, 1);
    SaveFiles::Report(SaveProblem::Lost);
}

// Returns the stored record, or `defaults` if it is missing or damaged.
template <class Saved>
Saved Load(const std::string& slot, const Saved& defaults) {
    std::string text = LoadText(slot);
    if (IsEmptyRecord(text)) return defaults;
    std::optional<Saved> record = ReadSaved<Saved>("save record " + slot, text);
    if (!record) Quarantine(slot, text);
    return record.value_or(defaults);
}

template <class Saved>
void Save(const std::string& slot, const Saved& record) {
    Preferences::Set(slot, WriteRecord(record).Write());
}

}   // namespace

DataKeeper::DataKeeper() {
    bool firstRun = GameData::Instance()->GetNodeIntValue("isfirsttimeinit", 0) == 1;
    if (firstRun) Preferences::Set("cloned", 1);
    if (firstRun && Static::flags.useCheatData) NewForTest();
    else LoadData();
}

void DataKeeper::LoadData() {
    playerData = Load(playerDataSlot, NewPlayerData());
    playerShip = Load(playerShipSlot, NewPlayerShip());
    playerProgress = Load(playerProgressSlot, PlayerProgress());
    playerInapp = Load(playerInappSlot, PlayerInapp());
    trackingData = Load(trackingDataSlot, NewTrackingData());
    pilotTraining = Load(pilotTrainingSlot, NewPilotTraining());
    dynamicDifficulty = Load(dynamicDifficultySlot, DynamicDifficulty());
    RepairSelections();
    ClampTimestamps();
    SaveAllData();
}

void DataKeeper::NewData() {
    playerData = NewPlayerData();
    playerShip = NewPlayerShip();
    playerProgress = {};
    playerInapp = {};
    trackingData = NewTrackingData();
    pilotTraining = NewPilotTraining();
    dynamicDifficulty = {};
    SaveAllData();
}

PlayerData DataKeeper::NewPlayerData() {
    PlayerData record;
    record.numberFreeSupplyBox = 1;
    if (Static::flags.useCheatData) {
        record.crystal = Random::gameplay.Int(200, 400);
        record.gold = Random::gameplay.Int(10000, 40000) * 100;
        record.itemInfos = {{"VALIANT_PIECES", 10},  {"SPITFIRE_PIECES", 100}, {"TEMPEST_PIECES", 100},
                            {"PROXIMO_PIECES", 100}, {"FIZARD_PIECES", 100},   {"REDTAIL_PIECES", 100},
                            {"CORVUS_PIECES", 100},  {"CRYO_PIECES", 100},     {"FALCON_PART", 50},
                            {"GROSBEAK_PART", 20},   {"KESTREL_PART", 30},     {"HORNET_PART", 100}};
    } else {
        record.crystal = 8;
        record.gold = 100;
        record.itemInfos = {{"VALIANT_PIECES", 3}, {"SPITFIRE_PIECES", 2}, {"REDTAIL_PIECES", 1}, {"FIZARD_PIECES", 1}};
    }
    return record;
}

PlayerShip DataKeeper::NewPlayerShip() {
    int power = static_cast<int>(GameData::Instance()->difficultScaling.baseShipPower);
    return {.ships = {{.shipId = 0, .shipName = SHIP_NAME::VALIANT, .power = power, .level = 1}}};
}

TrackingData DataKeeper::NewTrackingData() {
    TrackingData record;
    record.currentLevelUnlockProgression = 1;
    record.currentHardLevelUnlockProgression = 1;
    return record;
}

PilotTraining DataKeeper::NewPilotTraining() {
    std::vector<int> untrained(3);
    return {untrained, untrained, untrained, untrained, untrained, untrained};
}

// Creates a mid-game save, for development.
void DataKeeper::NewForTest() {
    playerData = Load(playerDataSlot, NewPlayerData());
    LoadContent("SaveData/01", playerShip);
    LoadContent("SaveData/02", playerProgress);
    LoadContent("SaveData/03", playerInapp);
    LoadContent("SaveData/04", trackingData);
    LoadContent("SaveData/05", pilotTraining);
    for (ShipInfo& ship : playerShip.ships) ChangeShip(ship);
    for (DroneI& drone : playerShip.drones) ChangeDrone(drone);
    pilotTraining.trainingCard = 1000;
    for (LevelProgress& level : playerProgress.levelProgress) {
        int stars = level.threeStarCount > 0 ? 3 : level.twoStarCount > 0 ? 2 : level.oneStarCount > 0 ? 1 : 0;
        if (stars >= 1) level.conditionOne = 1;
        if (stars == 2) level.conditionTwo = level.twoStarCount;
        if (stars == 3) {
            level.conditionTwo = 1;
            level.conditionThree = level.threeStarCount;
        }
    }
    SetTotalStar();
    SaveAllData();
}

void DataKeeper::RepairSelections() {
    if (playerShip.ships.empty()) playerShip.ships = NewPlayerShip().ships;
    int& shipId = playerProgress.currentSelectedShipId;
    if (!GetShipInfo(shipId)) shipId = playerShip.ships.front().shipId;
    for (DRONE_NAME* drone : {&playerProgress.drone1Selected, &playerProgress.drone2Selected}) {
        if (!GetDroneI(*drone)) *drone = DRONE_NAME::Empty;
    }
}

void DataKeeper::SaveAllData() {
    savePending = false;
    Save(playerDataSlot, playerData);
    Save(playerShipSlot, playerShip);
    Save(playerProgressSlot, playerProgress);
    Save(playerInappSlot, playerInapp);
    Save(trackingDataSlot, trackingData);
    Save(pilotTrainingSlot, pilotTraining);
    Save(dynamicDifficultySlot, dynamicDifficulty);
    Preferences::SaveSoon();
}

void DataKeeper::SaveSoon() {
    savePending = true;
    SetLastSaveTime(Clock::Seconds());
    Preferences::SaveSoon();
}

int DataKeeper::LastSaveTime() {
    const int offset = Clock::UtcOffset();
    return Preferences::Get("lastsavetime", Clock::Seconds()) + offset - Preferences::Get("lastsaveoffset", offset);
}

void DataKeeper::SetLastSaveTime(int time) {
    Preferences::Set("lastsavetime", time);
    Preferences::Set("lastsaveoffset", Clock::UtcOffset());
}

std::string DataKeeper::GetPlayerDataJson() const { return WriteRecord(playerData).Write(); }
std::string DataKeeper::GetPlayerShipJson() const { return WriteRecord(playerShip).Write(); }
std::string DataKeeper::GetPlayerProgressJson() const { return WriteRecord(playerProgress).Write(); }
std::string DataKeeper::GetPlayerInappJson() const { return WriteRecord(playerInapp).Write(); }
std::string DataKeeper::GetTrackingJson() const { return WriteRecord(trackingData).Write(); }
std::string DataKeeper::GetPilotTrainingJson() const { return WriteRecord(pilotTraining).Write(); }

bool DataKeeper::RestoreSnapshot(const Json& snapshot) {
    auto read = [&]<class Saved>(const char* key, const Saved& defaults) -> std::optional<Saved> {
        std::string source = std::string("cloud record ") + key;
        const Json& stored = snapshot[key];
        if (!stored.IsNull() && !stored.IsString()) {
            LogError(source + ": should be a string");
            return {};
        }
        return IsEmptyRecord(stored.AsString()) ? defaults : ReadSaved<Saved>(source, stored.AsString());
    };
    if (IsEmptyRecord(snapshot["pd"].AsString())) return false;   // no snapshot
    auto data = read("pd", NewPlayerData());
    auto ship = read("ps", NewPlayerShip());
    auto progress = read("pp", PlayerProgress());
    auto inapp = read("pi", PlayerInapp());
    auto tracking = read("t", NewTrackingData());
    auto training = read("pt", NewPilotTraining());
    if (!data || !ship || !progress || !inapp || !tracking || !training) return false;
    playerData = std::move(*data);
    playerShip = std::move(*ship);
    playerProgress = std::move(*progress);
    playerInapp = std::move(*inapp);
    trackingData = std::move(*tracking);
    pilotTraining = std::move(*training);
    RepairSelections();
    ClampTimestamps();
    return true;
}

void DataKeeper::KeepEssentials() {
    ::KeepEssentials(playerData);
    ::KeepEssentials(playerProgress);
    ::KeepEssentials(playerInapp);
    ::KeepEssentials(trackingData);
}

void DataKeeper::ClampTimestamps() {
    int now = Clock::Seconds(), midnight = Clock::Midnight();
    for (int TrackingData::*time : {&TrackingData::StarterPackCreateTime, &TrackingData::SurvivalKitPackCreateTime,
                                    &TrackingData::EnhancementPackCreateTime, &TrackingData::BravePackCreateTime,
                                    &TrackingData::EvolveRareShipPackCreateTime,
                                    &TrackingData::EvolveEpicShipPackCreateTime, &TrackingData::offersReviveCreateTime,
                                    &TrackingData::lastWatchAdsTime, &TrackingData::lastWatchAdsTimeGacha}) {
        trackingData.*time = std::min(trackingData.*time, now);
    }
    for (int* time : {&trackingData.dailyQuestCreateTime, &trackingData.weeklyQuestCreateTime,
                      &trackingData.endlessRewardTracking.receivedRewardTime}) {
        *time = std::min(*time, midnight);
    }
    trackingData.dayOfReceiveNotify = std::min<int64_t>(trackingData.dayOfReceiveNotify, Clock::Day());
    for (auto* scores : {&dynamicDifficulty.failScores, &dynamicDifficulty.failScoresHardMode}) {
        for (FailScore& score : *scores) score.lastUpdate = std::min(score.lastUpdate, now);
    }
    auto beginNow = [now](int& start, int& end) {
        if (start <= now) return;
        end -= start - now;
        start = now;
    };
    for (BuffInfo& buff : playerData.buffInfos) beginNow(buff.startTime, buff.expireTime);
    beginNow(trackingData.subscriptionStartTime, trackingData.subscriptionEndTime);
}
