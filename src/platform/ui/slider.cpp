#include "platform/ui/slider.h"

#include "platform/ui/button.h"
#include "platform/ui/layout.h"
#include "platform/ui/progress_bar.h"

namespace engine {

void Slider::Set(float newValue) {
    value = std::clamp(integer ? std::round(newValue) : newValue, std::min(from, to), std::max(from, to));
    UpdateKnob();
}

void Slider::Follow(const Finger& finger) {
    const Rect& rect = GetNode()->Get<Layout>()->LocalRect();
    float length = std::max(rect.Size().x - 2 * inset, 1.0f);
    float t = (GetNode()->ToLocal(finger.position).x - rect.min.x - inset) / length;
    float previous = value;
    Set(Lerp(from, to, std::clamp(t, 0.0f, 1.0f)));
    if (value == previous) return;
    Ref<Slider> self = this;
    if (!calls.empty()) CallInParents(*GetNode(), std::string(calls), value);
    if (self) InvokeCallback(onChange, value);
}

void Slider::UpdateKnob() {
    const Layout* layout = GetNode()->Get<Layout>();
    if (!layout || to == from) return;
    float t = (value - from) / (to - from),
          x = Lerp(layout->LocalRect().min.x + inset, layout->LocalRect().max.x - inset, t);
    if (knob) knob->SetLocalPosition({x, knob->LocalPosition().y});
    if (bar) bar->Set((x - layout->LocalRect().min.x) / std::max(layout->Size().x, 1.0f));
}

COMPONENT(Slider)

}   // namespace engine
