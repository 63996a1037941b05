#include "game/core/event_dispatcher.h"
#include "platform/graphics/visual.h"
#include "platform/scene/tween.h"

// Cross-fades the map's background between its normal look and that of hard mode.
class BackgroundMainController : public Component {
public:
    void OnCreate() override {
        RegisterListener(*this, EventID::CHANGE_BG_HARD_MODE, &BackgroundMainController::ShowHardMode);
        RegisterListener(*this, EventID::CHANGE_BG_NORMAL, &BackgroundMainController::ShowNormal);
    }

private:
    void ShowHardMode() { FadeHardMode(1); }
    void ShowNormal() { FadeHardMode(0); }
    void FadeHardMode(float alpha) {
        constexpr float fadeTime = 0.3f;   // s
        Tweens::StopAll(*bgHardMode->GetNode());
        if (IsActiveAndEnabled()) TweenAlpha(bgHardMode, alpha, fadeTime, {.realTime = true});
        else bgHardMode->alpha = alpha;
    }

    Visual* bgHardMode = nullptr;   // drawn over the normal background
    PROPERTIES(Component, bgHardMode)
};

COMPONENT(BackgroundMainController)
