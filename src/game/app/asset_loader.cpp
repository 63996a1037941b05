#include "game/app/asset_loader.h"

#include "game/app/managers.h"
#include "game/app/starting_scene.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/sync_data_manager.h"
#include "game/ui/popup_manager.h"
#include "platform/base/log.h"
#include "platform/io/preferences.h"
#include "platform/net/web.h"

namespace {

constexpr float serverTimeout = 6;   // s for each answer; after that the game starts without it

// Returns nullopt unless the string is one to nine digits.
std::optional<int> ParseInt(const std::string& text) {
    bool isNumber = !text.empty() && text.size() < 10 && text.find_first_not_of("0123456789") == std::string::npos;
    return isNumber ? std::optional(std::stoi(text)) : std::nullopt;
}

}   // namespace

void AssetLoader::Start() {
    LogDebug("Asset Loader");
    LoadGameData();
    LogDebug("Asset Loader Init");
    if (Web::HasNetwork()) {
        StartCoroutine(InitWhenInternetOn());
    } else {
        LoadSave();
        isLoaded = true;
    }
}

Coroutine AssetLoader::InitWhenInternetOn() {
    using Status = MyPlayFabManager::Status;
    float deadline = Time::RealNow() + serverTimeout;
    co_await Until{
        [deadline] { return MyPlayFabManager::statusLogin != Status::Pending || Time::RealNow() >= deadline; }};
    if (MyPlayFabManager::IsLoggedOnPlayFab()) co_await CheckNewGameVersion();
    else MyPlayFabManager::statusLogin = Status::Failed;
    co_await OfferRestore();
    LoadSave();
    SyncDataManager::Instance().BackupData();
    isLoaded = true;
}

// Looks for a backup by device id before the first sync, otherwise by the linked account. The timeout doesn't run
// while the player chooses a save.
Coroutine AssetLoader::OfferRestore() {
    SyncDataManager& sync = SyncDataManager::Instance();
    auto isAnswered = std::make_shared<bool>(false);
    auto answer = [isAnswered](bool) { *isAnswered = true; };
    if (!sync.haveUEverSyncBefore()) sync.CheckRestoreDeviceId(false, answer);
    else if (sync.haveUEverSyncFBBefore() || Preferences::Has("fbid")) sync.CheckRestoreFB(answer);
    else co_return;
    for (float waited = 0; !*isAnswered && waited < serverTimeout; waited += Time::RealDelta()) {
        if (PopupManager::IsShowing()) waited = 0;
        co_await NextFrame();
    }
}

// An update is offered, never forced.
Coroutine AssetLoader::CheckNewGameVersion() {
    float deadline = Time::RealNow() + serverTimeout;
    co_await Until{[deadline] { return MyPlayFabManager::isGetTileData() || Time::RealNow() >= deadline; }};
    if (auto version = ParseInt(MyPlayFabManager::GetDataTile("AndroidVersion")))
        Preferences::Set("game_version", *version);
    if (Preferences::Get("game_version", gameVersion) <= gameVersion) co_return;
    auto isClosed = std::make_shared<bool>(false);
    StartingScene::Instance()->ShowPopupUpdate([isClosed] { *isClosed = true; });
    co_await Until{[isClosed] { return *isClosed; }};
}

COMPONENT(AssetLoader)
