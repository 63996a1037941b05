/*
 * Derives the highlight's alpha and offset from the real clock on each update, so no phase is
 * stored. The node needs a Visual and a Layout, and its parent a Layout.
 */
#include "platform/ui/glint.h"

#include "platform/input/touch.h"
#include "platform/ui/layout.h"

namespace engine {

namespace {
constexpr float inset = 72;   // canvas units; keeps the highlight off the button's bevelled corners
}   // namespace

void Glint::OnCreate() { light = GetNode()->Get<Visual>(); }

void Glint::AnimationUpdate() {
    Node* button = GetNode()->Parent();
    auto* touchable = button->Get<Touchable>();
    // With the defaults, t is 0.5 at 0.35 s, where the sine peaks, and exceeds 1 from 0.7 s until
    // the period ends at 4 s.
    float t = static_cast<float>(std::fmod(Time::RealNow(), period)) / duration;
    light->alpha = t < 1 && (!touchable || touchable->IsInteractable()) ? brightness * std::sin(t * pi) : 0;
    float range = std::max(button->Get<Layout>()->Size().x / 2 - inset, 0.0f);
    GetNode()->Get<Layout>()->SetOffset({Lerp(-range, range, std::min(t, 1.0f)), 0});
}

COMPONENT(Glint)

}   // namespace engine
