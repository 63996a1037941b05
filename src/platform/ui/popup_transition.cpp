#include "platform/ui/popup_transition.h"

#include "platform/ui/fading_group.h"

namespace engine {

namespace {
constexpr float openTime = 0.22f, closeTime = 0.14f;
constexpr float openFrom = 0.9f, closeTo = 0.95f;
}   // namespace

void PopupTransition::OnEnable() {
    isClosing = false;
    fadeOut.Stop();
    shrink.Stop();
    auto* group = GetNode()->GetOrAdd<FadingGroup>();
    group->interactable = true;
    group->alpha = 0;
    TweenAlpha(group, 1, openTime, {.realTime = true});
    if (!frame) return;
    frame->SetLocalScale(openFrom);
    TweenLocalScale(frame, 1, openTime, {.ease = Ease::OutBack, .realTime = true});
}

void PopupTransition::Close(CloseAction action, std::function<void()> onClosed) {
    if (isClosing || !IsActiveAndEnabled()) return;
    isClosing = true;
    auto* group = GetNode()->GetOrAdd<FadingGroup>();
    group->interactable = false;   // ignore taps while closing
    Tweens::StopAll(*GetNode());
    if (frame) {
        Tweens::StopAll(*frame);
        shrink = TweenLocalScale(frame, closeTo, closeTime, {.ease = Ease::InQuad, .realTime = true});
    }
    auto finish = [node = GetNode(), action, onClosed = std::move(onClosed)] {
        if (action == CloseAction::Destroy) node->Destroy();
        else node->SetActive(false);
        if (onClosed) onClosed();
    };
    fadeOut =
        TweenAlpha(group, 0, closeTime, {.ease = Ease::InQuad, .realTime = true, .onComplete = std::move(finish)});
}

COMPONENT(PopupTransition)

}   // namespace engine
