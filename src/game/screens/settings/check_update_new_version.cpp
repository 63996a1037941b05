#include "game/screens/settings/check_update_new_version.h"

#include "game/core/app_settings.h"
#include "game/core/localization_manager.h"
#include "game/services/device/api_utils.h"
#include "game/services/update/check_update_version.h"
#include "game/ui/confirm_box.h"

void CheckUpdateNewVersion::Created() {
    TSingleton::Created();
    if (!GetNode()->IsDoomed()) GetNode()->KeepAcrossScenes();
}

void CheckUpdateNewVersion::Started() {
    Log("start check update");
    Start(FollowScenes());
    CheckUpdateVersion::Instance().CheckUpdateGame(
        [this] { Tell(Pending::Update, AppSettings::Instance().identifier); },
        [this](const std::string& package) { Tell(Pending::PackageChange, package); });
}

void CheckUpdateNewVersion::Tell(Pending pending, const std::string& package) {
    isUpdateAvailable = pending;
    packageChange = package;
    if (Stage::SceneName() == sceneShow) Start(ShowUpdate(0.1f));
}

Routine CheckUpdateNewVersion::FollowScenes() {
    while (true) {
        std::string previous = Stage::SceneName();
        co_await Until{[previous] { return Stage::SceneName() != previous; }};
        if (Stage::SceneName() == sceneShow) Start(ShowUpdate(2));
    }
}

Routine CheckUpdateNewVersion::ShowUpdate(float time) {
    co_await Seconds(time);
    if (std::exchange(isShowUpdate, true) || isUpdateAvailable == Pending::Nothing) co_return;
    isUpdateAvailable = Pending::Nothing;
    const auto& texts = Localization::LocalizationManager::Instance();
    ConfirmBox::Setup()->AddMessageYesNo(
        texts.Translate("tit_info"), texts.Translate("lb_require_update"),
        [package = packageChange] { APIUtils::OpenStore(package); }, {}, texts.Translate("btn_yes"),
        texts.Translate("btn_no"));
}
COMPONENT(CheckUpdateNewVersion)
