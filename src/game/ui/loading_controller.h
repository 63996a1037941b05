#pragma once

#include "game/core/references.h"
#include "game/ui/fader_scene.h"
#include "platform/animation/animator.h"
#include "platform/graphics/text.h"

// A loading screen: plays an animation, shows a tip, then loads the next screen.
class LoadingController : public Component {
public:
    void StartLoadingScreen(SCREEN_NAME screen);
    void StartRunAniloading();
    void ShowTipLoading();
    static std::string GetSceneNameForLoading(SCREEN_NAME screen);

    void Start() override;

private:
    Coroutine LoadingScreen(SCREEN_NAME screen);

    Animator* aniLoading = nullptr;
    Text* txt_tip_loading = nullptr;
    std::vector<TextKey> listTip;   // localization keys
    bool isLoadingApp = false;      // the start-up screen, which waits for StartLoadingScreen
    METHODS(ShowTipLoading)
    PROPERTIES(Component, aniLoading, txt_tip_loading, listTip, isLoadingApp)
};
