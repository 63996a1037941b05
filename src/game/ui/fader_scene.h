#pragma once

#include "game/core/singleton.h"
#include "platform/graphics/visual.h"

// Navigation targets. GACHA isn't reached through FaderScene.
enum class SCREEN_NAME { HOME, PLAY, LEVELMAP, GACHA, ENDLESSPLAY, TESTSHIP, HARDMODEPLAY, ROOMPvP, Mutiplayer };

// Changes scenes behind a full-screen cover that fades in, then fades out in the new scene. Created on first use and
// kept across scenes.
class FaderScene : public TSingleton<FaderScene> {
public:
    static FaderScene* CreateSingleton();

    // Saves the player data, then changes the scene. A request during a change only replaces the target. Runs in real
    // time, and blocks input until the cover is gone.
    void GotoScreen(SCREEN_NAME screen);
    // Changes the scene without a fade.
    void GotoScreenNow(SCREEN_NAME screen);
    void RestartScene() { GotoScreen(curScreen); }
    static bool IsAtHome();   // in the menus
    // Returns the scene of the last requested screen. For LEVELMAP it also flags the home screen to open the map.
    std::string GetScreenToGo();

    void BeginFadeIn();
    void BeginFadeOut();
    void FadeInNow();   // from the current alpha
    void FadeOutNow();
    bool CheckFadeFinish();

    SCREEN_NAME curScreen = SCREEN_NAME::HOME;
    bool isFade = false;     // the cover is drawn
    bool isFadeIn = false;   // towards opaque
    bool isFadeOut = false;
    bool isFinishFade = false;
    float alpha = 0;

    void OnCreate() override;
    void Update() override;

private:
    void Fade(bool isIn);
    Coroutine ChangeScene();

    Visual* cover = nullptr;
    float fadeSpeed = 0.8f;           // alpha per second and pass
    float delayChangeStatus = 0.2f;   // s, for the new scene to settle behind the cover
    bool isChangeRequested = false;
    CoroutineHandle change;
    PROPERTIES(TSingleton, cover, fadeSpeed, delayChangeStatus)
};
