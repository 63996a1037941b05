#pragma once

#include "game/core/singleton.h"

// Cloud saves. Not implemented yet: nothing is restored or backed up.
class SyncDataManager : public TSingleton<SyncDataManager> {
public:
    bool haveUEverSyncBefore() const { return false; }
    bool haveUEverSyncFBBefore() const { return false; }
    // The callback receives whether the cloud save was restored.
    void CheckRestoreDeviceId(bool /*replaceData*/, std::function<void(bool)> callback) {
        ReportFailure(std::move(callback));
    }
    void CheckRestoreFB(std::function<void(bool)> callback) { ReportFailure(std::move(callback)); }
    void BackupData() {}

private:
    void ReportFailure(std::function<void(bool)> callback) {
        CallLater([callback = std::move(callback)] { callback(false); }, 0);
    }
    PROPERTIES(TSingleton<SyncDataManager>)
};
