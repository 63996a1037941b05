#include "platform/ui/progress_bar.h"

#include "platform/ui/layout.h"

namespace engine {

void ProgressBar::Set(float value) {
    fraction = std::clamp(value, 0.0f, 1.0f);
    UpdateFill();
}

Tween ProgressBar::AnimateTo(float value, float seconds) {
    return TweenValue(this, fraction, value, seconds, [this](float current) { Set(current); },
                      {.ease = Ease::OutCubic, .realTime = true});
}

void ProgressBar::UpdateFill() {
    Layout* layout = fill ? fill->Get<Layout>() : nullptr;
    Layout* track = GetNode()->Get<Layout>();
    if (!layout || !track) return;
    fill->SetActive(fraction > 0);
    layout->width = std::max((track->Size().x - 2 * inset) * fraction, minWidth);
}

COMPONENT(ProgressBar)

}   // namespace engine
