#include "platform/ui/opening.h"

#include "platform/ui/fading_group.h"

namespace engine {

namespace {
constexpr float openTime = 0.22f, closeTime = 0.14f;
constexpr float openFrom = 0.9f, closeTo = 0.95f;
}   // namespace

void Opening::Enabled() {
    isClosing = false;
    auto* group = GetNode()->GetOrAdd<FadingGroup>();
    group->interactable = true;
    group->alpha = 0;
    AlphaTo(group, 1, openTime, {.realTime = true});
    if (!frame) return;
    frame->SetScale(openFrom);
    ScaleTo(frame, 1, openTime, {.ease = Ease::OutBack, .realTime = true});
}

void Opening::Close(Then action, std::function<void()> onClosed) {
    if (isClosing || !IsLive()) return;
    isClosing = true;
    auto* group = GetNode()->GetOrAdd<FadingGroup>();
    group->interactable = false;   // ignore taps while closing
    Tweens::StopAll(*GetNode());
    if (frame) {
        Tweens::StopAll(*frame);
        ScaleTo(frame, closeTo, closeTime, {.ease = Ease::InQuad, .realTime = true});
    }
    auto finish = [this, action, onClosed = std::move(onClosed)] {
        Node* node = GetNode();
        if (action == Then::Destroy) node->Destroy();
        else node->SetActive(false);
        if (onClosed) onClosed();
    };
    AlphaTo(group, 0, closeTime, {.ease = Ease::InQuad, .realTime = true, .then = std::move(finish)});
}

COMPONENT(Opening)

}   // namespace engine
