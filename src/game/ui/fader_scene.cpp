#include "game/ui/fader_scene.h"

#include "game/data/game_data.h"
#include "game/services/monetization/cross_ads_manager.h"
#include "game/session/ui_player_infor.h"

namespace {

const char* SceneOf(SCREEN_NAME screen) {
    switch (screen) {
        case SCREEN_NAME::PLAY: return "SceneInGame";
        case SCREEN_NAME::GACHA: return "GachaScene";
        case SCREEN_NAME::ENDLESSPLAY: return "SceneEndless";
        case SCREEN_NAME::TESTSHIP: return "SceneTestShip";
        case SCREEN_NAME::HARDMODEPLAY: return "SceneHardMode";
        default: return "HomeScene";
    }
}

void NoteLevelMap(SCREEN_NAME screen) {
    if (screen == SCREEN_NAME::LEVELMAP && UIPlayerInfor::Instance()) UIPlayerInfor::Instance()->isAtLevelMap = true;
}

void SavePlayer() {
    GameData* data = GameData::Instance();
    if (data && data->dataKeeper()) data->dataKeeper()->SaveAllData();
}

}   // namespace

FaderScene& FaderScene::Instance() {
    if (!instance) Copy("UI/FaderScene")->KeepAcrossScenes();
    return *instance;
}

void FaderScene::Created() {
    if (instance && instance != this) return GetNode()->Destroy();
    instance = this;
    cover->GetNode()->SetActive(false);
}

void FaderScene::GotoScreen(SCREEN_NAME screen, bool ignoreTimeScale) {
    curScreen = screen;
    ignoresTimeScale = ignoreTimeScale;
    SavePlayer();
    CrossAdsManager::HideFloatAds();
    isAsked = true;
    if (change.IsRunning()) return;
    // The cover may still be fading out after the last change: it turns round where it is.
    if (isFade) FadeInNow();
    else BeginFadeIn();
    change = Start(ChangeScene());
}

Routine FaderScene::ChangeScene() {
    co_await Until{[this] { return isFinishFade; }};
    // Whoever asks while the new scene settles still gets theirs, behind the same cover.
    while (std::exchange(isAsked, false)) {
        // Where a scene is missing, the player goes on in the old one.
        Stage::LoadScene(GetScreenToGo());
        if (ignoresTimeScale) co_await RealSeconds{delayChangeStatus};
        else co_await Seconds{delayChangeStatus};
    }
    FadeOutNow();
}

void FaderScene::GotoScreenNow(SCREEN_NAME screen) {
    curScreen = screen;
    SavePlayer();
    NoteLevelMap(screen);
    Stage::LoadScene(screen == SCREEN_NAME::Mutiplayer ? "Mutiplayer" : SceneOf(screen));
}

std::string FaderScene::GetScreenToGo() {
    NoteLevelMap(curScreen);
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
    fadeDir = isIn ? 1 : -1;
    isFade = true;
    isFadeIn = isIn;
    isFadeOut = !isIn;
    isFinishFade = false;
    cover->GetNode()->SetActive(true);
}

bool FaderScene::CheckFadeFinish() {
    if (isFadeIn) isFinishFade = alpha >= 1;
    else if (alpha <= 0) isFinishFade = true;
    return isFinishFade;
}

void FaderScene::Frame() {
    if (!isFade) return;
    float passed = ignoresTimeScale ? Time::RealDelta() : Time::Delta();
    alpha = std::clamp(alpha + fadeSpeed * static_cast<float>(fadeDir) * passed, 0.0f, 1.0f);
    cover->alpha = alpha;
    if (!CheckFadeFinish() || !isFadeOut) return;
    isFade = isFadeOut = false;
    cover->GetNode()->SetActive(false);
}

COMPONENT(FaderScene)
