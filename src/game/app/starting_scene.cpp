/*
 * Takes the game from launch to its first screen. Start runs Init as a coroutine, so its steps
 * follow one another over many frames: the white image fades, the bar fills while the assets load,
 * the session starts and ChooseFirstScreen picks the destination. OnCreate runs first and copies
 * the test settings from the preferences into Static::flags, which ChooseFirstScreen reads later.
 */
#include "game/app/starting_scene.h"

#include "game/app/asset_loader.h"
#include "game/app/managers.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/screens/developer/config_test_panel.h"
#include "game/screens/settings/check_update_new_version.h"
#include "game/screens/start/update_version_controller.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/session/notification_manager.h"
#include "game/session/ui_player_infor.h"
#include "game/ui/popup_manager.h"
#include "platform/io/preferences.h"

namespace {

constexpr float whiteFadeTime = 0.4f;   // s
constexpr float minSplashTime = 1;      // s, so the splash screen doesn't just flash
constexpr size_t tutorialCount = 13;

}   // namespace

void StartingScene::OnCreate() {
    SceneSingleton::OnCreate();
    Static::flags.testMode = Preferences::Get("testmode", 0) == 1;
    Static::flags.useCheatData = Preferences::Get("cheatdata", 0) == 1;
    NotificationManager::Instance();
    CheckUpdateNewVersion::Instance();
}

void StartingScene::ShowPopupUpdate(std::function<void()> onClosed) {
    Instantiate("UI/Start/UpdateVersion", Scene::Find("UICanvas"))
        ->Get<UpdateVersionController>()
        ->Show(std::move(onClosed));
}

Coroutine StartingScene::Init() {
    // Runs on real time, so a changed game speed can't stretch or freeze the fade.
    co_await TweenAlpha(whiteImage, 0, whiteFadeTime, {.ease = Ease::Linear, .realTime = true});
    whiteImage->GetNode()->SetActive(false);
    loadingCtr->GetNode()->SetActive(true);
    loadingCtr->StartRunAniloading();
    bar->AnimateTo(0.7f, minSplashTime);
    co_await RealSeconds(minSplashTime);
    // The splash lasts as long as the slower of the two waits: assets ready after 0.6 s still
    // leave it up for 1 s, assets that need 3 s keep it for 3 s with the bar resting at 0.7.
    co_await Until{[] { return AssetLoader::Instance()->isLoaded; }};
    StartSession();
    Static::flags.show_notify = Preferences::Get("show_notify", 0);
    Static::flags.enble_buff_damage_purchase = Preferences::Get("enble_buff_damage_purchase", 0);
    Static::flags.show_cross_ads = Preferences::Get("show_cross_ads", 0);
    bar->AnimateTo(1, 0.3f);
    if (Static::flags.inTesting) {
        // The panel decides when to go on, through the callback. Init itself doesn't wait for it
        // and carries on below.
        auto* panel = Instantiate("UI/Start/ConfigTestPanel", GetNode())->Get<ConfigTestPanel>();
        panel->SetLoadCallBack([this] { ChooseFirstScreen(); });
    } else {
        ChooseFirstScreen();
    }
    if (Static::flags.show_notify == 1) NotificationManager::Instance().AddNotificationLocal();
}

void StartingScene::ChooseFirstScreen() {
    if (Static::flags.testMode) {
        // The player may answer long after the popup opened, so the callback holds a Ref to the
        // loading controller and gives up if that is gone.
        auto start = [loading = Ref(loadingCtr)](bool isNormal) {
            if (!loading) return;
            UIPlayerInfor::Instance()->SetCurrentModePlay(isNormal ? MODE_PLAY::CAMPAIGN : MODE_PLAY::HARD_CAMPAIGN);
            loading->StartLoadingScreen(isNormal ? SCREEN_NAME::PLAY : SCREEN_NAME::HARDMODEPLAY);
        };
        return PopupManager::Instance().Show("", "Choose Mode", PopupType::Confirm, "Normal(noob)", "Nightmare!!!",
                                             start);
    }
    DataKeeper& keeper = Save();
    // Level 0 stands for a player who hasn't played yet.
    if (keeper.LastPlayedLevel() != 0) {
        loadingCtr->StartLoadingScreen(SCREEN_NAME::HOME);
        // With 13 or more finished entries the tutorial is switched off; with 12 the setting stays
        // as it is.
        if (keeper.GetTutorialSuccess().size() >= tutorialCount) keeper.ChangeEnableTutorial(false);
        return;
    }
    // A new player goes straight into the tutorial level.
    UIPlayerInfor::Instance()->SetCurrentLevel(1);
    UIPlayerInfor::Instance()->SetCurrentModePlay(MODE_PLAY::CAMPAIGN);
    loadingCtr->StartLoadingScreen(SCREEN_NAME::PLAY);
    keeper.SaveAllData();
    keeper.ChangeEnableTutorial(true);
    AnalyticsManager::SetCheckPoint(1);
}

COMPONENT(StartingScene)
