#pragma once

#include "backend/protocol.h"
#include "game/core/singleton.h"
#include "game/services/online/sync_history.h"

namespace SyncData {

// What is stored as the account's user data "Data".
struct SaveData {
    std::string id;          // the pilot account, or else the device
    BULK std::string data;   // the snapshot, as JSON text
    RECORD(id, data)
};

}   // namespace SyncData

// The cloud save. It backs the save up every 200 s of game time and when the game is paused or closed, but only to an
// account for which this run has settled which save counts: by a restore check, in which the player may have to choose.
//
// Create it before the save is loaded, so that it can tell whether there was one.
class SyncDataManager : public TSingleton<SyncDataManager> {
public:
    // Whether a restore decision was made for this account, and whether by its pilot account.
    static bool haveUEverSyncBefore();
    static bool haveUEverSyncFBBefore();

    // A check calls back exactly once, with whether the cloud save was restored. It waits at most 6 s for the service,
    // but for the player without limit. If it fails, there are no backups until the next launch.
    using OnChecked = std::function<void(bool isRestored)>;
    void CheckRestoreDeviceId(OnChecked action) { StartCoroutine(CheckRestore(byDevice, std::move(action))); }
    void CheckRestoreFB(OnChecked action) { StartCoroutine(CheckRestore(byPilot, std::move(action))); }
    // Runs the check that this installation needs, if any.
    void CheckAtStartUp(OnChecked action);
    // The check after a pilot account was linked. It restarts the scene after a restore, and reports a failure.
    void CheckAfterLink();
    // Whether a check is waiting for the service, and may be about to ask the player.
    bool IsReading() const { return isReading; }

    void BackupData();

    // Whether this device may use one more pilot account. Tells the player if not.
    bool AbleToLoginFB(const std::string& fbId);

    void OnCreate() override;
    void Update() override;
    void OnPause(bool paused) override;
    void OnQuit() override { OnPause(true); }

private:
    static constexpr float defaultBackupCoolDown = 200;   // s

    struct Path {
        bool isPilot;
        int retriesLeft = 2;   // in this run
    };
    Coroutine CheckRestore(Path& path, OnChecked action, const char* failureNotice = nullptr);
    Coroutine ReadSnapshot(Path& path, std::optional<Json>& snapshot, std::string& version);
    bool CanBackUp() const;
    void SendBackup();
    void InspectChangedBackup();

    Path byDevice{false}, byPilot{true};
    SyncHistory history;
    bool isReading = false;
    std::string backupAccount;   // its key; empty while there must be no backups
    // The versions of the backup that may be overwritten: the last one known to be stored, and the last one sent.
    std::string storedVersion, sentVersion;
    bool hasInspected = false;   // a changed backup, since the last call of BackupData
    bool pausing = false;
    float backupCoolDown = defaultBackupCoolDown;
    PROPERTIES(TSingleton<SyncDataManager>)
};
