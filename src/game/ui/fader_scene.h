#pragma once

#include "platform/graphics/visual.h"

// Where the game can go. GACHA and ROOMPvP are not gone to this way.
enum class SCREEN_NAME { HOME, PLAY, LEVELMAP, GACHA, ENDLESSPLAY, TESTSHIP, HARDMODEPLAY, ROOMPvP, Mutiplayer };

// Changes scenes behind a cover that fades in over everything and out again in the new scene.
// It is made when it is first asked for and stays for as long as the game runs.
class FaderScene : public Component {
public:
    static FaderScene& Instance();

    // Saves the player, then changes. While a change is under way another request only replaces where it goes.
    // A paused game's time has to run again, or be ignored.
    void GotoScreen(SCREEN_NAME screen, bool ignoreTimeScale);
    // Without a cover.
    void GotoScreenNow(SCREEN_NAME screen);
    void RestartScene() { GotoScreen(curScreen, false); }
    // The scene of the screen that was asked for last. Going to the level map also tells the home screen to open it.
    std::string GetScreenToGo();

    void BeginFadeIn();
    void BeginFadeOut();
    void FadeInNow();   // from where it is
    void FadeOutNow();
    void SetFadeDir(int direction) { fadeDir = direction; }
    bool CheckFadeFinish();

    SCREEN_NAME curScreen = SCREEN_NAME::HOME;
    bool isFade = false;     // the cover is drawn
    bool isFadeIn = false;   // towards opaque
    bool isFadeOut = false;
    bool isFinishFade = false;
    float alpha = 0;

    void Created() override;
    void Frame() override;

private:
    void Fade(bool isIn);
    Routine ChangeScene();

    static inline Ref<FaderScene> instance;
    Visual* cover = nullptr;
    float fadeSpeed = 1.7f;           // of the cover's alpha, each second
    float delayChangeStatus = 0.2f;   // s, for the new scene to settle behind the cover
    int fadeDir = 1;
    bool ignoresTimeScale = false, isAsked = false;
    Running change;
    AUTHORED(Component, cover, fadeSpeed, delayChangeStatus)
};
