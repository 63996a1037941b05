#include "platform/input/touch.h"

#include <deque>

#include "platform/graphics/camera.h"
#include "platform/graphics/view.h"
#include "platform/graphics/visual.h"
#include "platform/input/keys.h"
#include "platform/ui/area.h"
#include "platform/ui/fading_group.h"

namespace engine {

namespace {

constexpr float dragBegins = 14 / canvasUnits;   // a finger that trembles still taps

struct Event {
    enum class Kind : uint8_t { Press, Move, Lift } kind;
    int finger;
    Vec2 place;
};

std::deque<Event> events;
std::vector<Finger> fingers;

Finger* Find(int number) {
    auto found = std::find_if(fingers.begin(), fingers.end(), [&](auto& finger) { return finger.number == number; });
    return found == fingers.end() ? nullptr : &*found;
}

bool IsHeld(const Touchable* touchable) {
    return std::any_of(fingers.begin(), fingers.end(), [&](auto& finger) { return finger.holder == touchable; });
}

bool Covers(const Node& node, const Box& box, Vec2 place, float beside = 0) {
    // What has no size, or is shrunk to nothing, is not under any finger.
    if (box.Size().x <= 0 || box.Size().y <= 0 || Cross(node.World().right, node.World().up) == 0) return false;
    return box.Grown(beside).Contains(node.ToLocal(place));
}

// Nothing above it hides that place or lets fingers through.
bool IsOpen(const Node& node, Vec2 place) {
    for (const Node* above = &node; above; above = above->Parent()) {
        if (auto* mask = above->Get<Mask>(); mask && mask->IsLive() && !Covers(*above, mask->Room(), place))
            return false;
        if (auto* group = above->Get<FadingGroup>(); group && !group->touchable) return false;
    }
    return true;
}

Touchable* HolderOf(const Visual& visual) {
    for (Node* node = visual.GetNode(); node; node = node->Parent()) {
        for (const auto& component : node->Components()) {
            auto* found = dynamic_cast<Touchable*>(component.get());
            if (found && found->IsLive()) return found;
        }
    }
    return nullptr;
}

// What a finger touches: the frontmost picture under it, or a small button that it misses by a little.
struct Target {
    Visual* visual = nullptr;
    Touchable* holder = nullptr;
};

Target TargetAt(Vec2 place) {
    std::vector<Visual*> visuals = View::OnCanvas();
    Target target;
    auto next = visuals.rbegin();
    for (; next != visuals.rend() && !target.visual; ++next) {
        Visual& visual = **next;
        const Node& node = *visual.GetNode();
        if (visual.pressable && Covers(node, visual.Bounds(), place) && IsOpen(node, place)) {
            target = {&visual, HolderOf(visual)};
        }
    }
    // A button that was hit yields only to those on itself.
    const Node* hit = target.holder && target.holder->LeastReach() > 0 ? target.holder->GetNode() : nullptr;
    for (auto before = visuals.rbegin(); before != next; ++before) {
        Touchable* near = (*before)->pressable ? (*before)->GetNode()->Get<Touchable>() : nullptr;
        if (near && near->IsLive() && near->LeastReach() > 0 && near->Reaches(place) &&
            (!hit || near->GetNode()->IsBelow(hit)) && IsOpen(*near->GetNode(), place)) {
            return {*before, near};
        }
    }
    return target;
}

void TakePress(const Event& event) {
    Target target = TargetAt(event.place);
    Finger& finger = fingers.emplace_back();
    finger.number = event.finger;
    finger.place = finger.start = event.place;
    finger.isNew = true;
    finger.overCanvas = target.visual != nullptr;
    if (!target.holder || IsHeld(target.holder)) return;
    finger.holder = target.holder;
    if (target.holder->TakesPresses()) target.holder->Pressed(Finger(finger));
}

// The first one from the holder upwards that wants a drag in this direction gets it.
void OfferDrag(Finger& finger, Vec2 way) {
    for (Node* node = finger.holder->GetNode(); node; node = node->Parent()) {
        for (const auto& component : node->Components()) {
            auto* above = dynamic_cast<Touchable*>(component.get());
            if (!above || !above->IsLive() || !above->TakesPresses() || !above->WantsDrag(way)) continue;
            if (above != finger.holder) Touch::Hand(finger.number, above);
            return;
        }
    }
}

void TakeMove(Finger& finger, Vec2 place) {
    bool wasDrag = Distance(finger.place, finger.start) >= dragBegins;
    finger.moved += place - finger.place;
    finger.place = place;
    if (!finger.holder) return;
    if (!wasDrag && Distance(place, finger.start) >= dragBegins) OfferDrag(finger, place - finger.start);
    if (finger.holder && finger.holder->TakesPresses()) finger.holder->Dragged(Finger(finger));
}

void TakeLift(Finger& finger) {
    finger.isLifted = true;
    Touchable* holder = std::exchange(finger.holder, nullptr);
    if (holder && holder->TakesPresses()) holder->Lifted(Finger(finger));
}

}   // namespace

const std::vector<Finger>& Touch::Fingers() { return fingers; }

const Finger* Touch::Steering() {
    auto found = std::find_if(fingers.begin(), fingers.end(), [](auto& finger) { return !finger.overCanvas; });
    return found == fingers.end() ? nullptr : &*found;
}

bool Touch::IsOverCanvas() {
    return std::any_of(fingers.begin(), fingers.end(), [](auto& finger) { return finger.overCanvas; });
}

void Touch::Press(Vec2 place, int finger) { events.push_back({Event::Kind::Press, finger, place}); }
void Touch::Move(Vec2 place, int finger) { events.push_back({Event::Kind::Move, finger, place}); }
void Touch::Lift(int finger) { events.push_back({Event::Kind::Lift, finger, {}}); }

void Touch::LoseAll() {
    events.clear();
    for (Finger& finger : fingers) {
        finger.isLifted = true;
        if (Touchable* holder = std::exchange(finger.holder, nullptr)) holder->Lost();
    }
}

Visual* Touch::VisualAt(Vec2 place) { return TargetAt(place).visual; }
Touchable* Touch::TouchableAt(Vec2 place) { return TargetAt(place).holder; }

void Touch::Hand(int number, Touchable* to) {
    Finger* finger = Find(number);
    if (!finger || finger->holder == to) return;
    Touchable* before = std::exchange(finger->holder, to);
    if (before) before->Lost();
    if (to) to->Pressed(Finger(*finger));
}

void Touch::Route() {
    Keys::Advance();
    std::erase_if(fingers, [](const Finger& finger) { return finger.isLifted; });
    for (Finger& finger : fingers) {
        finger.isNew = false;
        finger.moved = {};
    }
    while (!events.empty()) {
        Event event = events.front();
        Finger* finger = Find(event.finger);
        // Every press is seen for a frame: a second one in this frame waits for the next.
        if (finger && finger->isLifted) break;
        events.pop_front();
        if (event.kind == Event::Kind::Press) {
            if (!finger) TakePress(event);
        } else if (finger && event.kind == Event::Kind::Move) TakeMove(*finger, event.place);
        else if (finger) TakeLift(*finger);
    }
}

void Touchable::SetInteractable(bool value) {
    if (interactable == value) return;
    interactable = value;
    InteractableChanged();
}

bool Touchable::TakesPresses() const {
    if (!interactable) return false;
    for (const Node* node = GetNode(); node; node = node->Parent()) {
        if (auto* group = node->Get<FadingGroup>(); group && !group->interactable) return false;
    }
    return true;
}

bool Touchable::Reaches(Vec2 place, float beside) const {
    const Node& node = *GetNode();
    auto* area = node.Get<Area>();
    auto* visual = node.Get<Visual>();
    Box room = area ? area->Room() : visual ? visual->Bounds() : Box{};
    Vec2 missing = Vec2{LeastReach(), LeastReach()} - room.Size();
    Vec2 more{std::max(missing.x / 2, 0.0f) + beside, std::max(missing.y / 2, 0.0f) + beside};
    return Covers(node, {room.min - more, room.max + more}, place);
}

void Touchable::Disabled() {
    for (Finger& finger : fingers) {
        if (finger.holder != this) continue;
        finger.holder = nullptr;
        Lost();
    }
}

}   // namespace engine
