/*
 * Gathers news of an update from the version check and from a refused connection, and offers it in
 * a yes/no box. SetPendingUpdate stores the news and shows it at once if the scene in sceneShow is
 * open; otherwise WatchSceneChanges does so when that scene is next entered. Both ways end in
 * ShowUpdate, whose flag lets the box appear only once.
 */
#include "game/screens/settings/check_update_new_version.h"

#include "game/core/app_settings.h"
#include "game/core/localization_manager.h"
#include "game/services/device/api_utils.h"
#include "game/services/online/online_service.h"
#include "game/services/update/check_update_version.h"
#include "game/ui/confirm_box.h"

void CheckUpdateNewVersion::Start() {
    LogDebug("start check update");
    StartCoroutine(WatchSceneChanges());
    CheckUpdateVersion::Instance().CheckUpdateGame(
        [this] { SetPendingUpdate(Pending::Update, AppSettings::Instance().identifier); },
        [this](const std::string& package) { SetPendingUpdate(Pending::PackageChange, package); });
    OnlineService::Main().OnStateChange([self = Ref(this)](Connection::State) {
        const bool isOutdated = OnlineService::Main().Refusal() == protocol::ErrorCode::WrongVersion;
        // The component may be gone when the state changes, so the reference is tested first. News
        // that is already pending is kept, so a package change isn't overwritten by a plain
        // update.
        if (self && isOutdated && self->isUpdateAvailable == Pending::Nothing)
            self->SetPendingUpdate(Pending::Update, AppSettings::Instance().identifier);
    });
}

void CheckUpdateNewVersion::SetPendingUpdate(Pending pending, const std::string& package) {
    isUpdateAvailable = pending;
    packageChange = package;
    if (Scene::SceneName() == sceneShow) StartCoroutine(ShowUpdate(0.1f));
}

Coroutine CheckUpdateNewVersion::WatchSceneChanges() {
    while (true) {
        std::string previous = Scene::SceneName();
        co_await Until{[previous] { return Scene::SceneName() != previous; }};
        if (Scene::SceneName() == sceneShow) StartCoroutine(ShowUpdate(2));
    }
}

Coroutine CheckUpdateNewVersion::ShowUpdate(float time) {
    co_await Seconds(time);
    // The flag is set even if nothing is pending. The first call to finish its wait therefore
    // settles the matter, and news that arrives later is not shown.
    if (std::exchange(isShowUpdate, true) || isUpdateAvailable == Pending::Nothing) co_return;
    isUpdateAvailable = Pending::Nothing;
    const auto& texts = Localization::LocalizationManager::Instance();
    ConfirmBox::Setup()->AddMessageYesNo(
        texts.Translate("tit_info"), texts.Translate("lb_require_update"),
        [package = packageChange] { APIUtils::OpenStore(package); }, {}, texts.Translate("btn_yes"),
        texts.Translate("btn_no"));
}
COMPONENT(CheckUpdateNewVersion)
