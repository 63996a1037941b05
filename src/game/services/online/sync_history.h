#pragma once

#include "platform/io/record.h"

// Ids with the time of their last use, as the two parallel lists in which they are stored.
struct UsedIds {
    std::vector<std::string> ids;
    std::vector<int> times;   // s since 1970

    bool Contains(const std::string& id) const;
    void Set(const std::string& id, int time);   // adds a new id, in place of the first one if there are too many
    void DropOlderThan(int time);
};

// The pilot accounts that one device has used.
struct SyncedFBID {
    std::string deviceID;
    std::vector<std::string> syncedFBIDs;
    std::vector<int> syncedFBIDTimes;
    RECORD(deviceID, syncedFBIDs, syncedFBIDTimes)
};

// Which devices and pilot accounts have synced with this save. Kept in the preferences and in each snapshot.
class SyncHistory {
public:
    void Load();
    void SetPref();

    // Refreshes the times of this device and its pilot, then adds the history to a snapshot.
    void WriteTo(Json& snapshot);
    // Takes over a snapshot's history, as found by the check by device or by pilot account.
    void AdoptByDevice(const Json& snapshot);
    void AdoptByPilot(const Json& snapshot);

    // Records the pilot account, unless this device has used three others within 30 days.
    bool Admit(const std::string& pilot);

private:
    void ReadDevices(const Json& snapshot);

    UsedIds devices, pilots;               // the pilots are this device's
    std::vector<SyncedFBID> syncedFBIDs;   // of every device
};
