/*
 * Runs a loading screen: it picks a random tip, plays the animation for half a second and loads
 * the scene that belongs to the target. On an ordinary loading screen Start sets this off with the
 * fader's current screen; the start-up screen shows its tip and waits for a call.
 */
#include "game/ui/loading_controller.h"

#include "game/core/ui_localization.h"
#include "game/services/online/online_service.h"
#include "platform/base/random.h"
#include "platform/engine.h"

COMPONENT(LoadingController)

// It promises what only a server can do.
constexpr const char* accountTip = "txt_loading_tip_20";

void LoadingController::Start() {
    ShowTipLoading();
    if (isLoadingApp) return;
    StartLoadingScreen(FaderScene::Instance().curScreen);
}

void LoadingController::StartRunAniloading() { aniLoading->SetEnabled(true); }

void LoadingController::ShowTipLoading() {
    std::string tip = Random::cosmetic.Pick(listTip);
    // Swapped after the pick, so the list can stay the same for both kinds of service.
    if (tip == accountTip && OnlineService::IsLocal()) tip = "txt_link_account_local";
    txt_tip_loading->text = UILocalization::GetLocalizedValue(tip, txt_tip_loading);
}

void LoadingController::StartLoadingScreen(SCREEN_NAME screen) { StartCoroutine(LoadingScreen(screen)); }

// Textures load on worker threads, so the scene change itself takes only a frame or two.
Coroutine LoadingController::LoadingScreen(SCREEN_NAME screen) {
    aniLoading->SetEnabled(true);
    // Real time, so a paused or slowed game can't hold up the change.
    co_await RealSeconds(0.5f);
    Scene::LoadScene(GetSceneNameForLoading(screen));
}

std::string LoadingController::GetSceneNameForLoading(SCREEN_NAME screen) {
    switch (screen) {
        case SCREEN_NAME::PLAY: return "SceneInGame";
        case SCREEN_NAME::ENDLESSPLAY: return "SceneEndless";
        case SCREEN_NAME::TESTSHIP: return "SceneTestShip";
        case SCREEN_NAME::HARDMODEPLAY: return "SceneHardMode";
        // Every target without a case of its own, such as LEVELMAP, ends up in the home scene.
        default: return "HomeScene";
    }
}
