#include "platform/ui/slider.h"

#include "platform/ui/area.h"
#include "platform/ui/button.h"
#include "platform/ui/progress.h"

namespace engine {

void Slider::Set(float newValue) {
    value = std::clamp(whole ? std::round(newValue) : newValue, std::min(from, to), std::max(from, to));
    PlaceKnob();
}

void Slider::Follow(const Finger& finger) {
    const Box& rect = GetNode()->Get<Area>()->Room();
    float length = std::max(rect.Size().x - 2 * inset, 1.0f);
    float t = (GetNode()->ToLocal(finger.place).x - rect.min.x - inset) / length;
    float previous = value;
    Set(Mix(from, to, std::clamp(t, 0.0f, 1.0f)));
    if (value == previous) return;
    Ref<Slider> self = this;
    if (!calls.empty()) CallAbove(*GetNode(), std::string(calls), value);
    if (self) Tell(changed, value);
}

void Slider::PlaceKnob() {
    const Area* layout = GetNode()->Get<Area>();
    if (!layout || to == from) return;
    float t = (value - from) / (to - from), x = Mix(layout->Room().min.x + inset, layout->Room().max.x - inset, t);
    if (knob) knob->SetPlace({x, knob->Place().y});
    if (bar) bar->Set((x - layout->Room().min.x) / std::max(layout->Size().x, 1.0f));
}

COMPONENT(Slider)

}   // namespace engine
