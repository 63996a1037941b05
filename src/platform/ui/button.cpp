#include "platform/ui/button.h"

#include "platform/audio/mixer.h"
#include "platform/graphics/group.h"
#include "platform/graphics/text.h"
#include "platform/ui/area.h"
#include "platform/ui/plate.h"

namespace engine {

namespace {

constexpr float sinking = 6, offSinking = 8;   // canvas units; a face that is off lies flat where the lip ends
constexpr float shrinking = 0.06f;             // of what has no lip to sink onto
constexpr float pressTime = 0.06f, releaseTime = 0.12f;
constexpr float holdTime = 0.5f;

constexpr Color offInk{0.682f, 0.733f, 0.831f, 1}, offGround{0.204f, 0.251f, 0.388f, 1};

}   // namespace

bool CallAbove(Node& node, const std::string& operation, const Json& argument) {
    for (Node* above = &node; above; above = above->Parent()) {
        for (size_t index = 0; index < above->Components().size(); ++index) {
            if (above->Components()[index]->Call(operation, argument)) return true;
        }
    }
    LogFault(node.name + " calls " + operation + ", which nothing above it has");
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
    bool taps = isPressed && !isHeld && IsUnder(finger);
    Lost();
    if (taps) Tap();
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
    bool off = !IsInteractable();
    motion.Stop();
    SetDepth(0);
    plate->SetOff(off);
    plate->SetSunk(off ? offSinking : 0);
    if (Area* area = GetNode()->Get<Area>()) area->SetShift(area->Shift() + Vec2{0, off ? -offSinking : offSinking});
    // Words and signs pale; what they are coloured stays known.
    for (Visual* visual : GetNode()->AllBelow<Visual>()) {
        bool isText = dynamic_cast<Text*>(visual) != nullptr;
        if (dynamic_cast<Group*>(visual) || (visual == plate && !plate->offPicture.empty())) continue;
        visual->flash = !off ? 0 : isText ? 1 : 0.5f;
        visual->flashColor = isText ? offInk : offGround;
    }
}

// Motion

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
    float before = std::exchange(depth, value);
    if (before == value) return;
    Node* node = GetNode();
    if (plate) {
        node->SetPlace(node->Place() - Vec2{0, (value - before) * sinking});
        plate->SetSunk(value * sinking);
    } else node->SetScale(node->Scale() * ((1 - value * shrinking) / (1 - before * shrinking)));
}

// Waiting

void Button::SetBusy(bool value) {
    if (value == IsBusy()) return;
    auto* area = GetNode()->Get<Area>();
    if (value) {
        Lost();
        // The plate keeps its size.
        if (area) {
            authoredSize = {area->width, area->height};
            area->width = area->Size().x;
            area->height = area->Size().y;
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
        if (area) {
            area->width = authoredSize.x;
            area->height = authoredSize.y;
        }
        for (Node* child : std::exchange(hidden, {})) {
            if (child) child->SetActive(true);
        }
    }
}

COMPONENT(Button)

}   // namespace engine
