#include "platform/ui/toggle.h"

#include "platform/audio/mixer.h"
#include "platform/graphics/text.h"
#include "platform/ui/button.h"
#include "platform/ui/fading_group.h"

namespace engine {

namespace {
constexpr float slideTime = 0.1f;
}   // namespace

void Toggle::Created() { Show(isOn ? 1 : 0); }

void Toggle::Set(bool value) {
    if (value && single) {
        Node* parent = GetNode()->Parent();
        for (size_t index = 0; parent && index < parent->ChildCount(); ++index) {
            auto* other = parent->Child(index)->Get<Toggle>();
            if (other && other != this && other->single) other->Set(false);
        }
    }
    if (isOn == value) return;
    isOn = value;
    if (!IsLive()) return Show(value ? 1 : 0);
    Change(GetNode(), shown, value ? 1 : 0, slideTime, [this](float t) { Show(t); }, {.realTime = true});
}

void Toggle::Lifted(const Finger& finger) {
    if (IsUnder(finger)) Tap();
}

void Toggle::Tap() {
    if (single && isOn) return;
    Set(!isOn);
    if (!sound.IsNone()) Mixer::Instance().Play(SoundGroup::Effects, sound.name, {});
    Ref<Toggle> self = this;
    if (!calls.empty()) CallAbove(*GetNode(), std::string(calls), isOn);
    if (self) Tell(changed, isOn);
}

void Toggle::Show(float t) {
    if (knob) knob->SetPlace(knob->Place() + travel * (t - std::max(shown, 0.0f)));
    auto show = [](const std::vector<Node*>& nodes, float alpha) {
        for (Node* node : nodes) {
            node->SetActive(alpha > 0);
            node->GetOrAdd<FadingGroup>()->alpha = alpha;
        }
    };
    show(whenOn, t);
    show(whenOff, 1 - t);
    if (text) text->color = Mix(offColor, onColor, t);
    shown = t;
}

COMPONENT(Toggle)

}   // namespace engine
