#include "platform/ui/button.h"

#include "platform/audio/mixer.h"
#include "platform/graphics/group.h"
#include "platform/graphics/text.h"
#include "platform/ui/area.h"
#include "platform/ui/plate.h"

namespace engine {

namespace {

constexpr float pressedDepth = 6, disabledDepth = 8;   // canvas units; a disabled face sinks by the whole lip
constexpr float pressedShrink = 0.06f;                 // scale lost by a pressed button without a ButtonSprite
constexpr float pressTime = 0.06f, releaseTime = 0.12f;
constexpr float holdTime = 0.5f;

constexpr Color disabledTextColor{0.682f, 0.733f, 0.831f, 1}, disabledColor{0.204f, 0.251f, 0.388f, 1};

}   // namespace

bool CallAbove(Node& node, const std::string& method, const Json& argument) {
    for (Node* ancestor = &node; ancestor; ancestor = ancestor->Parent()) {
        for (size_t index = 0; index < ancestor->Components().size(); ++index) {
            if (ancestor->Components()[index]->Call(method, argument)) return true;
        }
    }
    LogFault(node.name + " calls " + method + ", but no component on it or its ancestors has that method");
    return false;
}

void Button::Created() {
    plate = GetNode()->Get<Plate>();
    if (!IsInteractable()) InteractableChanged();
}

void Button::Tap() {
    Ref<Button> self = this;
    if (!sound.IsNone()) Mixer::Instance().Play(SoundGroup::Effects, sound.name, {});
    if (!calls.empty()) CallAbove(*GetNode(), std::string(calls), Json(with));
    if (self) Tell(tapped);
}

void Button::Pressed(const Finger&) {
    if (IsBusy()) return;
    isPressed = true;
    SetDown(true);
    if (held) holding = Start(Hold());
}

Routine Button::Hold() {
    co_await RealSeconds(holdTime);
    if (!isDown) co_return;
    isHeld = true;
    Tell(held, true);
}

void Button::Dragged(const Finger& finger) {
    if (isPressed) SetDown(IsUnder(finger));
}

void Button::Lifted(const Finger& finger) {
    bool isTap = isPressed && !isHeld && IsUnder(finger);
    Lost();
    if (isTap) Tap();
}

void Button::Lost() {
    isPressed = false;
    SetDown(false);
    holding.Stop();
    if (std::exchange(isHeld, false)) Tell(held, false);
}

void Button::Disabled() {
    Touchable::Disabled();
    motion.Stop();
    isPressed = isDown = false;
    SetDepth(0);
}

void Button::InteractableChanged() {
    if (!IsInteractable()) Lost();
    if (!plate) return;
    bool disabled = !IsInteractable();
    motion.Stop();
    SetDepth(0);
    plate->SetOff(disabled);
    plate->SetSunk(disabled ? disabledDepth : 0);
    if (Area* layout = GetNode()->Get<Area>())
        layout->SetShift(layout->Shift() + Vec2{0, disabled ? -disabledDepth : disabledDepth});
    // Grey out text and icons with the flash, which leaves their own colours intact.
    for (Visual* visual : GetNode()->AllBelow<Visual>()) {
        bool isText = dynamic_cast<Text*>(visual) != nullptr;
        if (dynamic_cast<Group*>(visual) || (visual == plate && !plate->offPicture.empty())) continue;
        visual->flash = !disabled ? 0 : isText ? 1 : 0.5f;
        visual->flashColor = isText ? disabledTextColor : disabledColor;
    }
}

// Press animation

void Button::SetDown(bool value) {
    if (isDown == value) return;
    isDown = value;
    motion.Stop();
    if (value) motion = Start(Sink(1, pressTime, Ease::OutQuad));
    else motion = Start(Sink(0, releaseTime, Ease::OutBack));
}

Routine Button::Sink(float to, float seconds, Ease ease) {
    float from = depth;
    for (float elapsed = Time::RealDelta(); elapsed < seconds; elapsed += Time::RealDelta()) {
        SetDepth(Mix(from, to, Eased(ease, elapsed / seconds)));
        co_await NextFrame();
    }
    SetDepth(to);
}

void Button::SetDepth(float value) {
    float previous = std::exchange(depth, value);
    if (previous == value) return;
    Node* node = GetNode();
    if (plate) {
        node->SetPlace(node->Place() - Vec2{0, (value - previous) * pressedDepth});
        plate->SetSunk(value * pressedDepth);
    } else node->SetScale(node->Scale() * ((1 - value * pressedShrink) / (1 - previous * pressedShrink)));
}

// Busy state

void Button::SetBusy(bool value) {
    if (value == IsBusy()) return;
    auto* layout = GetNode()->Get<Area>();
    if (value) {
        Lost();
        // Freeze the size while the children are hidden.
        if (layout) {
            authoredSize = {layout->width, layout->height};
            layout->width = layout->Size().x;
            layout->height = layout->Size().y;
        }
        for (size_t index = 0; index < GetNode()->ChildCount(); ++index) {
            Node* child = GetNode()->Child(index);
            if (!child->IsActive()) continue;
            hidden.emplace_back(child);
            child->SetActive(false);
        }
        busy = Copy("UI/Kit/Busy", GetNode());
    } else {
        busy->Destroy();
        if (layout) {
            layout->width = authoredSize.x;
            layout->height = authoredSize.y;
        }
        for (Node* child : std::exchange(hidden, {})) {
            if (child) child->SetActive(true);
        }
    }
}

COMPONENT(Button)

}   // namespace engine
