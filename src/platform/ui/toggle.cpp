#include "platform/ui/toggle.h"

#include "platform/audio/mixer.h"
#include "platform/graphics/text.h"
#include "platform/ui/button.h"
#include "platform/ui/fading_group.h"

namespace engine {

namespace {
constexpr float slideTime = 0.1f;
}   // namespace

void Toggle::OnCreate() { UpdateVisuals(isOn ? 1 : 0); }

void Toggle::Set(bool value) {
    if (value && exclusive) {
        Node* parent = GetNode()->Parent();
        for (size_t index = 0; parent && index < parent->ChildCount(); ++index) {
            auto* other = parent->Child(index)->Get<Toggle>();
            if (other && other != this && other->exclusive) other->Set(false);
        }
    }
    if (isOn == value) return;
    isOn = value;
    slide.Stop();
    if (!isSeen || !IsActiveAndEnabled()) return UpdateVisuals(value ? 1 : 0);
    slide =
        TweenValue(this, blend, value ? 1 : 0, slideTime, [this](float t) { UpdateVisuals(t); }, {.realTime = true});
}

void Toggle::OnTouchEnd(const Finger& finger) {
    if (IsUnder(finger)) Tap();
}

void Toggle::Tap() {
    if (exclusive && isOn) return;
    Set(!isOn);
    if (!sound.IsEmpty()) Mixer::Instance().Play(SoundGroup::Effects, sound.name, {});
    Ref<Toggle> self = this;
    if (!calls.empty()) CallInParents(*GetNode(), std::string(calls), isOn);
    if (self) InvokeCallback(onChange, isOn);
}

void Toggle::UpdateVisuals(float t) {
    if (knob) knob->SetLocalPosition(knob->LocalPosition() + travel * (t - std::max(blend, 0.0f)));
    auto show = [](const std::vector<Node*>& nodes, float alpha) {
        for (Node* node : nodes) {
            node->SetActive(alpha > 0);
            node->GetOrAdd<FadingGroup>()->alpha = alpha;
        }
    };
    show(whenOn, t);
    show(whenOff, 1 - t);
    if (text) text->color = Lerp(offColor, onColor, t);
    blend = t;
}

COMPONENT(Toggle)

}   // namespace engine
