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
    const Box& room = GetNode()->Get<Area>()->Room();
    float length = std::max(room.Size().x - 2 * inset, 1.0f);
    float share = (GetNode()->ToLocal(finger.place).x - room.min.x - inset) / length;
    float before = value;
    Set(Mix(from, to, std::clamp(share, 0.0f, 1.0f)));
    if (value == before) return;
    Ref<Slider> self = this;
    if (!calls.empty()) CallAbove(*GetNode(), std::string(calls), value);
    if (self) Tell(changed, value);
}

void Slider::PlaceKnob() {
    const Area* area = GetNode()->Get<Area>();
    if (!area || to == from) return;
    float share = (value - from) / (to - from), x = Mix(area->Room().min.x + inset, area->Room().max.x - inset, share);
    if (knob) knob->SetPlace({x, knob->Place().y});
    if (bar) bar->Set((x - area->Room().min.x) / std::max(area->Size().x, 1.0f));
}

COMPONENT(Slider)

}   // namespace engine
