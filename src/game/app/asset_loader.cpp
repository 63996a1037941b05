/*
 * Runs the start-up in order: tables, online clients, then a coroutine that waits a limited time
 * for the login, loads the save, awaits the restore check and finally sets isLoaded. Without a
 * network the login and version checks are skipped, while the save is still loaded.
 */
#include "game/app/asset_loader.h"

#include "game/app/managers.h"
#include "game/app/starting_scene.h"
#include "game/core/format_text.h"
#include "game/data/static.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/reply.h"
#include "game/services/online/sync_data_manager.h"
#include "platform/base/log.h"
#include "platform/io/preferences.h"
#include "platform/net/web.h"

namespace {

constexpr float serverTimeout = 6;   // s for each answer; after that the game starts without it

}   // namespace

void AssetLoader::Start() {
    Static::flags.gameLaunchTime = Static::CurrentTimeInSecond();
    LogDebug("Asset Loader");
    LoadGameData();
    LogDebug("Asset Loader Init");
    StartOnline();
    StartCoroutine(Load());
}

Coroutine AssetLoader::Load() {
    if (Web::HasNetwork()) co_await InitWhenInternetOn();
    LoadSave();
    Reply<bool> restoreCheck;
    SyncDataManager::Instance().CheckAtStartUp(restoreCheck.Callback());
    co_await restoreCheck;
    SyncDataManager::Instance().BackupData();
    isLoaded = true;
}

Coroutine AssetLoader::InitWhenInternetOn() {
    using Status = MyPlayFabManager::Status;
    Status& status = MyPlayFabManager::Instance().statusLogin;
    double deadline = Time::RealNow() + serverTimeout;
    co_await Until{[&] { return status != Status::Pending || Time::RealNow() >= deadline; }};
    // The status is a reference into the manager, so a timeout is recorded there as Failed and
    // doesn't stay Pending.
    if (MyPlayFabManager::IsLoggedOnPlayFab()) co_await CheckNewGameVersion();
    else status = Status::Failed;
}

// An update is offered, never forced.
Coroutine AssetLoader::CheckNewGameVersion() {
    const MyPlayFabManager& account = MyPlayFabManager::Instance();
    double deadline = Time::RealNow() + serverTimeout;
    co_await Until{[&] { return account.isGetTileData() || Time::RealNow() >= deadline; }};
    // The published number is kept in the preferences, so without a readable answer the last known
    // one still decides. A stored 61 against build 60 shows the popup; 60, or nothing stored,
    // returns at the next line.
    if (auto version = ParseInt(account.GetDataTile("AndroidVersion"))) Preferences::Set("game_version", *version);
    if (Preferences::Get("game_version", gameVersion) <= gameVersion) co_return;
    // The popup's callback and this coroutine share ownership of the flag, so it stays valid
    // whichever of them is released first.
    auto isClosed = std::make_shared<bool>(false);
    StartingScene::Instance()->ShowPopupUpdate([isClosed] { *isClosed = true; });
    co_await Until{[isClosed] { return *isClosed; }};
}

COMPONENT(AssetLoader)
