#pragma once

#include "game/ui/fader_scene.h"
#include "platform/animation/animator.h"
#include "platform/graphics/text.h"

// A loading screen: its picture moves, a tip is shown, and the next screen begins.
class LoadingController : public Component {
public:
    void StartLoadingScreen(SCREEN_NAME screen);
    void StartRunAniloading();
    void ShowTipLoading();
    static std::string GetSceneNameForLoading(SCREEN_NAME screen);

    void Started() override;

private:
    Routine LoadingScreen(SCREEN_NAME screen);

    Animator* aniLoading = nullptr;
    Text* txt_tip_loading = nullptr;
    std::vector<std::string> listTip;   // keys of texts
    bool isLoadingApp = false;          // the first one, which is told where to go
    CALLED(ShowTipLoading)
    AUTHORED(Component, aniLoading, txt_tip_loading, listTip, isLoadingApp)
};
