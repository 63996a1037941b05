#include "game/app/asset_loader.h"

#include "game/app/managers.h"
#include "game/app/starting_scene.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/sync_data_manager.h"
#include "platform/base/log.h"
#include "platform/io/preferences.h"
#include "platform/net/web.h"

namespace {

constexpr float longestLogin = 1.5f;   // s; the game begins without the server then

// None unless the whole text is a number.
std::optional<int> ReadWhole(const std::string& text) {
    bool isNumber = !text.empty() && text.size() < 10 && text.find_first_not_of("0123456789") == std::string::npos;
    return isNumber ? std::optional(std::stoi(text)) : std::nullopt;
}

}   // namespace

void AssetLoader::Created() {
    if (instance && instance != this) return GetNode()->Destroy();
    instance = this;
    GetNode()->KeepAcrossScenes();
}

void AssetLoader::Started() {
    Log("Asset Loader");
    MakeManagers();
    Log("Asset Loader Init");
    if (Web::HasNetwork()) Start(InitWhenInternetOn());
    else isLoaded = true;
}

Routine AssetLoader::InitWhenInternetOn() {
    using Status = MyPlayFabManager::Status;
    float end = Time::RealNow() + longestLogin;
    co_await Until{[end] { return MyPlayFabManager::statusLogin() != Status::Pending || Time::RealNow() >= end; }};
    if (MyPlayFabManager::statusLogin() == Status::LoggedOn) co_await CheckNewGameVersion();
    co_await OfferRestore();
    SyncDataManager::Instance().BackupData();
    isLoaded = true;
}

// By the device, as long as it was never linked to an account. The player may take the time to choose.
Routine AssetLoader::OfferRestore() {
    SyncDataManager& sync = SyncDataManager::Instance();
    auto isAnswered = std::make_shared<bool>(false);
    auto answer = [isAnswered](bool) { *isAnswered = true; };
    if (!sync.haveUEverSyncBefore()) sync.CheckRestoreDeviceId(false, answer);
    else if (sync.haveUEverSyncFBBefore() || Preferences::Has("fbid")) sync.CheckRestoreFB(answer);
    else co_return;
    co_await Until{[isAnswered] { return *isAnswered; }};
}

// The newer version is offered, never forced.
Routine AssetLoader::CheckNewGameVersion() {
    float end = Time::RealNow() + longestLogin;
    co_await Until{[end] { return MyPlayFabManager::isGetTileData() || Time::RealNow() >= end; }};
    if (auto version = ReadWhole(MyPlayFabManager::GetDataTile("AndroidVersion")))
        Preferences::Set("game_version", *version);
    if (Preferences::Get("game_version", gameVersion) <= gameVersion) co_return;
    auto isClosed = std::make_shared<bool>(false);
    StartingScene::Instance()->ShowPopupUpdate([isClosed] { *isClosed = true; });
    co_await Until{[isClosed] { return *isClosed; }};
}

COMPONENT(AssetLoader)
