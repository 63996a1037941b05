#include "game/services/online/sync_history.h"

#include "backend/protocol.h"
#include "platform/base/clock.h"
#include "platform/io/preferences.h"
#include "platform/os/device.h"

namespace {

constexpr int deviceLifetime = 7 * Clock::secondsPerDay, pilotLifetime = 30 * Clock::secondsPerDay;
constexpr size_t maxSyncFB = 3;
// Of each list, since others may have written a backup and every save writes its history. An account has 16 devices.
constexpr size_t maxEntries = 16;

// The lists are stored under "<prefix>count", "<prefix>0", "<prefix>time0" and so on.
int StoredCount(const std::string& prefix) {
    return std::min(Preferences::Get(prefix + "count", 0), static_cast<int>(maxEntries));
}

UsedIds LoadIds(const std::string& prefix) {
    UsedIds used;
    for (int index = 0; index < StoredCount(prefix); ++index) {
        used.Set(Preferences::Get(prefix + std::to_string(index), ""),
                 Preferences::Get(prefix + "time" + std::to_string(index), 0));
    }
    return used;
}

// Sets the count, and deletes what a longer list has left.
void StoreCount(const std::string& prefix, size_t count) {
    Preferences::Set(prefix + "count", static_cast<int>(count));
    for (; Preferences::Has(prefix + std::to_string(count)); ++count) {
        Preferences::Delete(prefix + std::to_string(count));
        Preferences::Delete(prefix + "time" + std::to_string(count));
    }
}

void StoreIds(const std::string& prefix, const UsedIds& used) {
    StoreCount(prefix, used.ids.size());
    for (size_t index = 0; index < used.ids.size(); ++index) {
        Preferences::Set(prefix + std::to_string(index), used.ids[index]);
        Preferences::Set(prefix + "time" + std::to_string(index), used.times[index]);
    }
}

// Skips a damaged record.
void AddRecord(std::vector<SyncedFBID>& records, const std::string& text) {
    SyncedFBID record;
    if (records.size() == maxEntries || !protocol::ReadText(text, record)) return;
    if (record.deviceID.size() > protocol::maxIdSize) return;
    record.syncedFBIDTimes.resize(record.syncedFBIDs.size());
    UsedIds pilots;
    for (size_t index = 0; index < record.syncedFBIDs.size(); ++index)
        pilots.Set(record.syncedFBIDs[index], record.syncedFBIDTimes[index]);
    records.push_back({record.deviceID, pilots.ids, pilots.times});
}

}   // namespace

bool UsedIds::Contains(const std::string& id) const { return std::ranges::count(ids, id) > 0; }

void UsedIds::Set(const std::string& id, int time) {
    if (id.size() > protocol::maxIdSize) return;
    auto index = static_cast<size_t>(std::ranges::find(ids, id) - ids.begin());
    if (index == maxEntries) {
        ids.erase(ids.begin());
        times.erase(times.begin());
        --index;
    }
    if (index == ids.size()) ids.push_back(id);
    times.resize(ids.size());
    times[index] = std::min(time, Clock::Seconds());   // or it would never expire
}

void UsedIds::DropOlderThan(int time) {
    UsedIds kept;
    for (size_t index = 0; index < ids.size(); ++index) {
        if (times[index] >= time) kept.Set(ids[index], times[index]);
    }
    *this = std::move(kept);
}

void SyncHistory::Load() {
    devices = LoadIds("sync");
    pilots = LoadIds("syncfb");
    for (int index = 0; index < StoredCount("syncdevicefbid"); ++index)
        AddRecord(syncedFBIDs, Preferences::Get("syncdevicefbid" + std::to_string(index), ""));
    SetPref();   // shortens the lists of older games
}

void SyncHistory::SetPref() {
    StoreIds("sync", devices);
    StoreIds("syncfb", pilots);
    auto own = std::ranges::find(syncedFBIDs, DeviceId(), &SyncedFBID::deviceID);
    (own == syncedFBIDs.end() ? syncedFBIDs.emplace_back() : *own) = {DeviceId(), pilots.ids, pilots.times};
    StoreCount("syncdevicefbid", syncedFBIDs.size());
    for (size_t index = 0; index < syncedFBIDs.size(); ++index)
        Preferences::Set("syncdevicefbid" + std::to_string(index), WriteRecord(syncedFBIDs[index]).Write());
}

void SyncHistory::WriteTo(Json& snapshot) {
    if (devices.Contains(DeviceId())) devices.Set(DeviceId(), Clock::Seconds());
    if (std::string pilot = Preferences::Get("fbid", ""); pilots.Contains(pilot)) pilots.Set(pilot, Clock::Seconds());
    snapshot.Set("syncedids", WriteRecord(devices.ids));
    snapshot.Set("syncedidtimes", WriteRecord(devices.times));
    Json& records = snapshot.Set("syncedfbid", Json::MakeArray());
    for (const SyncedFBID& record : syncedFBIDs) records.Add(WriteRecord(record).Write());
}

void SyncHistory::ReadDevices(const Json& snapshot) {
    devices = {};
    const Json& ids = snapshot["syncedids"];
    for (size_t index = 0; index < ids.Size(); ++index)
        devices.Set(ids[index].AsString(), static_cast<int>(snapshot["syncedidtimes"][index].AsInt()));
}

void SyncHistory::AdoptByDevice(const Json& snapshot) {
    ReadDevices(snapshot);
    pilots = {};
    syncedFBIDs.clear();
    SetPref();
}

void SyncHistory::AdoptByPilot(const Json& snapshot) {
    ReadDevices(snapshot);
    devices.DropOlderThan(Clock::Seconds() - deviceLifetime);
    devices.Set(DeviceId(), Clock::Seconds());
    syncedFBIDs.clear();
    for (const Json& text : snapshot["syncedfbid"].Items()) AddRecord(syncedFBIDs, text.AsString());
    for (const SyncedFBID& record : syncedFBIDs) {
        for (size_t index = 0; record.deviceID == DeviceId() && index < record.syncedFBIDs.size(); ++index) {
            const std::string& pilot = record.syncedFBIDs[index];
            if (!pilots.Contains(pilot)) pilots.Set(pilot, record.syncedFBIDTimes[index]);
        }
    }
    SetPref();
}

bool SyncHistory::Admit(const std::string& pilot) {
    pilots.DropOlderThan(Clock::Seconds() - pilotLifetime);
    if (pilots.ids.size() >= maxSyncFB && !pilots.Contains(pilot)) return false;
    pilots.Set(pilot, Clock::Seconds());
    SetPref();
    return true;
}
