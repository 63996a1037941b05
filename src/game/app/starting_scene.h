#pragma once

#include "game/core/singleton.h"
#include "game/ui/loading_controller.h"
#include "platform/graphics/visual.h"
#include "platform/ui/progress_bar.h"

// The splash screen, shown while data loads. Continues to the home screen, or to level 1 for a new player.
class StartingScene : public SceneSingleton<StartingScene> {
public:
    void ShowPopupUpdate(std::function<void()> onClosed);

    void OnCreate() override;
    void Start() override { StartCoroutine(Init()); }

private:
    Coroutine Init();
    void ChooseFirstScreen();

    LoadingController* loadingCtr = nullptr;
    Visual* whiteImage = nullptr;
    ProgressBar* bar = nullptr;
    PROPERTIES(SceneSingleton, loadingCtr, whiteImage, bar)
};
