#include "game/app/starting_scene.h"

#include "game/app/asset_loader.h"
#include "game/app/managers.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/screens/start/update_version_controller.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/session/notification_manager.h"
#include "game/session/ui_player_infor.h"
#include "platform/io/preferences.h"

namespace {

constexpr float whiteFade = 0.4f;   // s
constexpr float shortestStay = 1;   // s, so that the picture is no flash
constexpr float longestWait = 6;    // s; whatever hangs then, the game begins without it
constexpr size_t tutorials = 13;

}   // namespace

void StartingScene::Created() {
    instance = this;
    Static::testMode = Preferences::Get("testmode", 0) == 1;
    Static::useCheatData = Preferences::Get("cheatdata", 0) == 1;
}

void StartingScene::ShowPopupUpdate(std::function<void()> whenClosed) {
    Copy("UI/Start/UpdateVersion", Stage::Find("UICanvas"))
        ->Get<UpdateVersionController>()
        ->Show(std::move(whenClosed));
}

Routine StartingScene::Init() {
    co_await AlphaTo(whiteImage, 0, whiteFade, {.ease = Ease::Linear, .realTime = true});
    whiteImage->GetNode()->SetActive(false);
    loadingCtr->GetNode()->SetActive(true);
    loadingCtr->StartRunAniloading();
    bar->MoveTo(0.7f, shortestStay);
    co_await RealSeconds(shortestStay);
    float end = Time::RealNow() + longestWait;
    co_await Until{[end] { return AssetLoader::Instance()->isLoaded || Time::RealNow() >= end; }};
    MakeManagers();   // what a server held up is not waited for any longer
    Static::show_notify = Preferences::Get("show_notify", 0);
    Static::enble_buff_damage_purchase = Preferences::Get("enble_buff_damage_purchase", 0);
    Static::show_cross_ads = Preferences::Get("show_cross_ads", 0);
    bar->MoveTo(1, 0.3f);
    ChooseFirstScreen();
    if (Static::show_notify == 1) NotificationManager::Instance().AddNotificationLocal();
}

void StartingScene::ChooseFirstScreen() {
    DataKeeper& keeper = *GameData::Instance()->dataKeeper();
    if (keeper.LastPlayedLevel() != 0) {
        loadingCtr->StartLoadingScreen(SCREEN_NAME::HOME);
        if (keeper.GetTutorialSuccess().size() >= tutorials) keeper.ChangeEnableTutorial(false);
        return;
    }
    // A new player learns by playing.
    UIPlayerInfor::Instance()->SetCurrentLevel(1);
    UIPlayerInfor::Instance()->SetCurrentModePlay(MODE_PLAY::CAMPAIGN);
    loadingCtr->StartLoadingScreen(SCREEN_NAME::PLAY);
    keeper.SaveAllData();
    keeper.ChangeEnableTutorial(true);
    AnalyticsManager::SetCheckPoint(1);
}

COMPONENT(StartingScene)
