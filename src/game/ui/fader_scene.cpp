/*
 * Moves the player between scenes, either at once or behind a cover. GotoScreen stores the target,
 * saves, and raises a request flag; the ChangeScene coroutine waits until Update has made the
 * cover opaque, loads the target, and starts the fade-out once no further request has come in. The
 * coroutine and Update communicate through the fade flags, so Update has to keep running for a
 * change to finish.
 */
#include "game/ui/fader_scene.h"

#include "game/data/game_data.h"
#include "game/services/monetization/cross_ads_manager.h"
#include "game/services/upcalls.h"
#include "game/session/quests/quest_keeper.h"
#include "game/session/ui_player_infor.h"

namespace {

constexpr float passesPerFrame = 2;   // of fadeSpeed

const char* SceneOf(SCREEN_NAME screen) {
    switch (screen) {
        case SCREEN_NAME::PLAY: return "SceneInGame";
        case SCREEN_NAME::GACHA: return "GachaScene";
        case SCREEN_NAME::ENDLESSPLAY: return "SceneEndless";
        case SCREEN_NAME::TESTSHIP: return "SceneTestShip";
        case SCREEN_NAME::HARDMODEPLAY: return "SceneHardMode";
        case SCREEN_NAME::ROOMPvP: return "RoomPvP";
        case SCREEN_NAME::Mutiplayer: return "Mutiplayer";
        // HOME and LEVELMAP share this scene; the flag set by FlagLevelMap tells them apart.
        default: return "HomeScene";
    }
}

void FlagLevelMap(SCREEN_NAME screen) {
    if (screen == SCREEN_NAME::LEVELMAP && UIPlayerInfor::Instance()) UIPlayerInfor::Instance()->isAtLevelMap = true;
}

void SavePlayerData() {
    GameData* data = GameData::Instance();
    if (data && data->dataKeeper()) data->dataKeeper()->SaveAllData();
    if (data && data->questKeeper()) data->questKeeper()->SaveIfChanged();
}

}   // namespace

FaderScene* FaderScene::CreateSingleton() {
    Node* node = Instantiate("UI/FaderScene");
    node->KeepAcrossScenes();
    return node->Get<FaderScene>();
}

void FaderScene::OnCreate() {
    TSingleton::OnCreate();
    cover->GetNode()->SetActive(false);
}

void FaderScene::GotoScreen(SCREEN_NAME screen) {
    curScreen = screen;
    SavePlayerData();
    CrossAdsManager::HideFloatAds();
    isChangeRequested = true;
    // The running coroutine reads curScreen when it loads, so the new target is enough. During the
    // fade-in it simply replaces the old one; during the settling delay the raised flag causes
    // another load.
    if (change.IsRunning()) return;
    // The cover may still be fading out from the last change: reverse from its current alpha.
    if (isFade) FadeInNow();
    else BeginFadeIn();
    // Starts after the fade has been set up, because the coroutine waits on isFinishFade, which
    // may still be true from the previous fade.
    change = StartCoroutine(ChangeScene());
}

Coroutine FaderScene::ChangeScene() {
    co_await Until{[this] { return isFinishFade; }};
    // A request made while the new scene settles is served too, behind the same cover.
    while (std::exchange(isChangeRequested, false)) {
        // If the scene is missing, the old one keeps running.
        Scene::LoadScene(GetScreenToGo());
        co_await RealSeconds{delayChangeStatus};
    }
    FadeOutNow();
}

void FaderScene::GotoScreenNow(SCREEN_NAME screen) {
    curScreen = screen;
    SavePlayerData();
    CrossAdsManager::HideFloatAds();
    FlagLevelMap(screen);
    Scene::LoadScene(SceneOf(screen));
}

bool FaderScene::IsAtHome() {
    return Scene::SceneName() == SceneOf(SCREEN_NAME::HOME) || Scene::SceneName() == SceneOf(SCREEN_NAME::ROOMPvP);
}

std::string FaderScene::GetScreenToGo() {
    FlagLevelMap(curScreen);
    CrossAdsManager::HideFloatAds();
    return SceneOf(curScreen);
}

// The cover

void FaderScene::BeginFadeIn() {
    alpha = 0;
    FadeInNow();
}

void FaderScene::BeginFadeOut() {
    alpha = 1;
    FadeOutNow();
}

void FaderScene::FadeInNow() { Fade(true); }
void FaderScene::FadeOutNow() { Fade(false); }

void FaderScene::Fade(bool isIn) {
    isFade = true;
    isFadeIn = isIn;
    isFadeOut = !isIn;
    // Has to be cleared here, or ChangeScene would load the scene while the cover is still
    // transparent.
    isFinishFade = false;
    cover->GetNode()->SetActive(true);
}

bool FaderScene::CheckFadeFinish() {
    if (isFadeIn) isFinishFade = alpha >= 1;
    else if (alpha <= 0) isFinishFade = true;
    return isFinishFade;
}

void FaderScene::Update() {
    if (!isFade) return;
    // With the default speed this is 0.8 * 2 = 1.6 alpha per second, so a full fade takes about
    // 0.63 s. The clamp below lets alpha land exactly on 0 or 1.
    float step = fadeSpeed * passesPerFrame * (isFadeIn ? 1.0f : -1.0f) * Time::RealDelta();
    alpha = std::clamp(alpha + step, 0.0f, 1.0f);
    cover->alpha = alpha;
    // After a fade-in isFade stays set, so the opaque cover remains until a fade-out ends; only
    // then is it switched off.
    if (!CheckFadeFinish() || !isFadeOut) return;
    isFade = isFadeOut = false;
    cover->GetNode()->SetActive(false);
}

COMPONENT(FaderScene)

BIND_UPCALL(restartScene, [] { FaderScene::Instance().RestartScene(); })
