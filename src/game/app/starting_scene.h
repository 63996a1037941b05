#pragma once

#include "game/ui/loading_controller.h"
#include "platform/graphics/visual.h"
#include "platform/ui/progress.h"

// The first picture: shown while the data are prepared, then the player goes home, or, when new, into the first level.
class StartingScene : public Component {
public:
    static StartingScene* Instance() { return instance; }
    void ShowPopupUpdate(std::function<void()> whenClosed);

    void Created() override;
    void Started() override { Start(Init()); }

private:
    Routine Init();
    void ChooseFirstScreen();

    static inline Ref<StartingScene> instance;
    LoadingController* loadingCtr = nullptr;
    Visual* whiteImage = nullptr;
    Progress* bar = nullptr;
    AUTHORED(Component, loadingCtr, whiteImage, bar)
};
