#pragma once

#include "game/core/singleton.h"

// The player's save on the game's server. There is no server yet: nothing is restored and nothing backed up.
class SyncDataManager : public TSingleton<SyncDataManager> {
public:
    bool haveUEverSyncBefore() const { return false; }
    bool haveUEverSyncFBBefore() const { return false; }
    // Whether the save there was taken over.
    void CheckRestoreDeviceId(bool /*replaceData*/, std::function<void(bool)> answer) { SayNo(std::move(answer)); }
    void CheckRestoreFB(std::function<void(bool)> answer) { SayNo(std::move(answer)); }
    void BackupData() {}

private:
    void SayNo(std::function<void(bool)> answer) {
        CallLater([answer = std::move(answer)] { answer(false); }, 0);
    }
    AUTHORED(TSingleton<SyncDataManager>)
};
