#include "game/services/online/sync_data_manager.h"

#include "game/data/game_data.h"
#include "game/data/save/save_repair.h"
#include "game/data/static.h"
#include "game/data/upcalls.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/reply.h"
#include "game/services/online/snapshot.h"
#include "game/services/upcalls.h"
#include "platform/io/files.h"
#include "platform/io/preferences.h"

namespace {

constexpr const char* backupKey = "Data";
constexpr float readTimeout = 6;     // s, for all tries together
constexpr float retryDelay = 0.2f;   // s

bool HasStoredSave() {
    return Preferences::Has("00") || !IsFileMissing(Static::strPathSavedRDataNew() + "00") ||
           !IsFileMissing(Static::strPathSavedRData() + "00");
}

// Returns null if there is no backup yet, and nullopt if the read failed or the value is damaged.
std::optional<Json> Unwrap(const MyPlayFabManager::UserValue& value) {
    if (!value.isRead) return {};
    if (!value.text) return Json();
    SyncData::SaveData wrapper;
    if (!protocol::ReadText(*value.text, wrapper)) return {};
    if (wrapper.data.empty()) return Json();
    Json snapshot;
    if (!protocol::ReadText(wrapper.data, snapshot) || !snapshot.IsObject()) return {};
    return snapshot;
}

// True if the local save has grown out of the snapshot, so that there is nothing to choose. A save that was recovered
// from an older copy is behind its backup.
bool IsOwnBackup(const Json& stored) {
    if (Preferences::Has(saveLostKey) || !stored.Has("mcl")) return false;
    const SaveCompare local = snapshot::GetCurrentSaveCompare();
    const std::optional<SaveCompare> online = snapshot::GetOldSaveCompare(stored);
    if (!online) return false;
    const bool isFromHere =
        online->deviceId == local.deviceId || (online->deviceId.empty() && SyncDataManager::haveUEverSyncFBBefore());
    constexpr int SaveCompare::*progress[] = {&SaveCompare::maxCampainLevel, &SaveCompare::maxCampainHardLevel,
                                              &SaveCompare::shipUnlockedCount, &SaveCompare::totalShipUpgradeLevel};
    return isFromHere && std::ranges::all_of(progress, [&](auto field) { return local.*field >= (*online).*field; });
}

}   // namespace

void SyncDataManager::OnCreate() {
    TSingleton::OnCreate();
    if (!HasStoredSave()) {
        Preferences::Set(saveLostKey, 1);
        Preferences::Delete("datasynced");   // the decision was for a save that is gone
    }
    history.Load();
}

bool SyncDataManager::haveUEverSyncBefore() { return Preferences::Get("datasynced", 0) == 1; }

bool SyncDataManager::haveUEverSyncFBBefore() { return Preferences::Get("fbdatasynced", 0) == 1; }

// Restoring

void SyncDataManager::CheckAtStartUp(OnChecked action) {
    if (!haveUEverSyncBefore()) return CheckRestoreDeviceId(std::move(action));
    if (haveUEverSyncFBBefore() || MyPlayFabManager::IsLoggedOnFacebook()) return CheckRestoreFB(std::move(action));
    // Without a pilot no other device can have written to the account, but the local save may have been damaged.
    if (MyPlayFabManager::IsLoggedOnPlayFab()) return CheckRestoreDeviceId(std::move(action));
    backupAccount = MyPlayFabManager::StoredAccountKey();
    action(false);
}

void SyncDataManager::CheckAfterLink() {
    auto finish = [this](bool isRestored) {
        BackupData();
        if (isRestored) upcall::restartScene();
    };
    StartCoroutine(CheckRestore(byPilot, finish, "txt_save_check_failed"));
}

Coroutine SyncDataManager::CheckRestore(Path& path, OnChecked action, const char* failureNotice) {
    backupAccount.clear();
    const std::string account = MyPlayFabManager::StoredAccountKey();
    std::optional<Json> stored;
    std::string version;
    isReading = true;
    if (MyPlayFabManager::IsLoggedOnPlayFab()) co_await ReadSnapshot(path, stored, version);
    isReading = false;
    if (!stored && failureNotice) upcall::showNotice(failureNotice);
    if (!stored) co_return action(false);

    bool isRestored = false;
    if (!stored->IsNull() && !IsOwnBackup(*stored)) {
        Reply<bool> takesOnlineSave;
        const SaveCompare local = snapshot::GetCurrentSaveCompare();
        const std::optional<SaveCompare> online = snapshot::GetOldSaveCompare(*stored);
        upcall::chooseSave(local, online, takesOnlineSave.Callback());
        co_await takesOnlineSave;
        isRestored = *takesOnlineSave && snapshot::Restore(*stored);
        if (*takesOnlineSave && !isRestored) {
            // Both saves stay as they are: a newer version of the game may be able to read it.
            upcall::showNotice("txt_save_unreadable");
            co_return action(false);
        }
    }

    if (account != MyPlayFabManager::StoredAccountKey()) co_return action(isRestored);   // it changed meanwhile
    if (path.isPilot) {
        history.AdoptByPilot(*stored);
        for (const char* key : {"fbsync", "fbdatasynced"}) Preferences::Set(key, 1);
    } else {
        history.AdoptByDevice(*stored);
    }
    Preferences::Set("datasynced", 1);
    Preferences::Delete(saveLostKey);
    Preferences::SaveSoon();
    backupAccount = account;
    storedVersion = sentVersion = version;
    action(isRestored);
}

Coroutine SyncDataManager::ReadSnapshot(Path& path, std::optional<Json>& snapshot, std::string& version) {
    const double deadline = Time::RealNow() + readTimeout;
    for (;;) {
        Reply<MyPlayFabManager::UserValue> value;
        MyPlayFabManager::GetUserData(false, backupKey, value.Callback());
        co_await Until{[&] { return !value.IsRunning() || Time::RealNow() >= deadline; }};
        if (value.IsRunning()) co_return;
        snapshot = Unwrap(*value);
        version = value->version;
        if (snapshot || path.retriesLeft == 0) co_return;
        LogDebug("Result NUll");
        --path.retriesLeft;
        co_await RealSeconds(retryDelay);
    }
}

bool SyncDataManager::AbleToLoginFB(const std::string& fbId) {
    if (history.Admit(fbId)) return true;
    upcall::showNotice("lb_lockfbsync");
    return false;
}

// Backing up

void SyncDataManager::Update() {
    if (pausing || (backupCoolDown -= Time::Delta()) > 0) return;
    backupCoolDown = defaultBackupCoolDown;
    BackupData();
}

void SyncDataManager::OnPause(bool paused) {
    pausing = paused;
    if (!paused || upcall::isShowingAd()) return;
    backupCoolDown = defaultBackupCoolDown;
    BackupData();
}

bool SyncDataManager::CanBackUp() const {
    return !backupAccount.empty() && MyPlayFabManager::IsConnectedTo(backupAccount) &&
           GameData::Instance()->dataKeeper();
}

void SyncDataManager::BackupData() {
    hasInspected = false;
    SendBackup();
}

void SyncDataManager::SendBackup() {
    if (!CanBackUp()) return;
    Json stored = Json::MakeObject();
    history.WriteTo(stored);
    snapshot::Write(stored);
    bool isByPilot = Preferences::Get("fbsync", 0) == 1;
    SyncData::SaveData wrapper{isByPilot ? Preferences::Get("fbid", "") : Static::GetDeviceId(), stored.Write()};
    auto onAnswer = [self = Ref(this)](protocol::ErrorCode error, const std::string& version) {
        LogDebug(error == protocol::ErrorCode::None ? "Backup Done" : "Backup response null");
        if (!self) return;
        if (error == protocol::ErrorCode::None) self->storedVersion = version;
        if (error == protocol::ErrorCode::Changed) self->InspectChangedBackup();
    };
    sentVersion = MyPlayFabManager::ReplaceUserData(backupKey, WriteRecord(wrapper).Write(),
                                                    {storedVersion, sentVersion}, onAnswer);
}

// The service holds a backup that this run doesn't know. One from this device is replaced after all. Another device's
// must stay until the player has seen it, at the next launch.
void SyncDataManager::InspectChangedBackup() {
    if (!CanBackUp() || std::exchange(hasInspected, true)) return;
    MyPlayFabManager::GetUserData(false, backupKey, [self = Ref(this)](const auto& value) {
        if (!self) return;
        const std::optional<Json> stored = Unwrap(value);
        if (!stored || !self->CanBackUp()) return;
        if (!stored->IsNull() && !IsOwnBackup(*stored)) return self->backupAccount.clear();
        self->storedVersion = value.version;
        self->SendBackup();
    });
}

COMPONENT(SyncDataManager)
