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

constexpr float dragThreshold = 14 / canvasUnits;   // smaller movements still count as a tap

struct Event {
    enum class Kind : uint8_t { Press, Move, Release } kind;
    int finger;
    Vec2 position;
};

std::deque<Event> events;
std::vector<Finger> fingers;

Finger* Find(int id) {
    auto found = std::find_if(fingers.begin(), fingers.end(), [&](auto& finger) { return finger.number == id; });
    return found == fingers.end() ? nullptr : &*found;
}

bool OwnsFinger(const Touchable* touchable) {
    return std::any_of(fingers.begin(), fingers.end(), [&](auto& finger) { return finger.holder == touchable; });
}

bool Covers(const Node& node, const Box& rect, Vec2 position, float margin = 0) {
    // Empty rects and nodes scaled to zero can't be hit.
    if (rect.Size().x <= 0 || rect.Size().y <= 0 || Cross(node.World().right, node.World().up) == 0) return false;
    return rect.Grown(margin).Contains(node.ToLocal(position));
}

// False if an enclosing mask clips the position or an enclosing group lets touches through.
bool IsHittable(const Node& node, Vec2 position) {
    for (const Node* ancestor = &node; ancestor; ancestor = ancestor->Parent()) {
        if (auto* mask = ancestor->Get<Mask>(); mask && mask->IsLive() && !Covers(*ancestor, mask->Room(), position))
            return false;
        if (auto* group = ancestor->Get<FadingGroup>(); group && !group->touchable) return false;
    }
    return true;
}

Touchable* FindTouchable(const Visual& visual) {
    for (Node* node = visual.GetNode(); node; node = node->Parent()) {
        for (const auto& component : node->Components()) {
            auto* found = dynamic_cast<Touchable*>(component.get());
            if (found && found->IsLive()) return found;
        }
    }
    return nullptr;
}

// Hit test result: the frontmost visual under the finger, or a small button that it narrowly missed.
struct Target {
    Visual* visual = nullptr;
    Touchable* owner = nullptr;
};

Target TargetAt(Vec2 position) {
    std::vector<Visual*> visuals = View::OnCanvas();
    Target target;
    auto next = visuals.rbegin();
    for (; next != visuals.rend() && !target.visual; ++next) {
        Visual& visual = **next;
        const Node& node = *visual.GetNode();
        if (visual.pressable && Covers(node, visual.Bounds(), position) && IsHittable(node, position)) {
            target = {&visual, FindTouchable(visual)};
        }
    }
    // A direct hit on a button loses only to a near miss on one of its descendants.
    const Node* hit = target.owner && target.owner->LeastReach() > 0 ? target.owner->GetNode() : nullptr;
    for (auto candidate = visuals.rbegin(); candidate != next; ++candidate) {
        Touchable* near = (*candidate)->pressable ? (*candidate)->GetNode()->Get<Touchable>() : nullptr;
        if (near && near->IsLive() && near->LeastReach() > 0 && near->Reaches(position) &&
            (!hit || near->GetNode()->IsBelow(hit)) && IsHittable(*near->GetNode(), position)) {
            return {*candidate, near};
        }
    }
    return target;
}

void HandlePress(const Event& event) {
    Target target = TargetAt(event.position);
    Finger& finger = fingers.emplace_back();
    finger.number = event.finger;
    finger.place = finger.start = event.position;
    finger.isNew = true;
    finger.overCanvas = target.visual != nullptr;
    if (!target.owner || OwnsFinger(target.owner)) return;
    finger.holder = target.owner;
    if (target.owner->TakesPresses()) target.owner->Pressed(Finger(finger));
}

// Gives the drag to the first Touchable, from the owner up, that wants this direction.
void OfferDrag(Finger& finger, Vec2 direction) {
    for (Node* node = finger.holder->GetNode(); node; node = node->Parent()) {
        for (const auto& component : node->Components()) {
            auto* candidate = dynamic_cast<Touchable*>(component.get());
            if (!candidate || !candidate->IsLive() || !candidate->TakesPresses() || !candidate->WantsDrag(direction))
                continue;
            if (candidate != finger.holder) Touch::Hand(finger.number, candidate);
            return;
        }
    }
}

void HandleMove(Finger& finger, Vec2 position) {
    bool wasDrag = Distance(finger.place, finger.start) >= dragThreshold;
    finger.moved += position - finger.place;
    finger.place = position;
    if (!finger.holder) return;
    if (!wasDrag && Distance(position, finger.start) >= dragThreshold) OfferDrag(finger, position - finger.start);
    if (finger.holder && finger.holder->TakesPresses()) finger.holder->Dragged(Finger(finger));
}

void HandleRelease(Finger& finger) {
    finger.isLifted = true;
    Touchable* owner = std::exchange(finger.holder, nullptr);
    if (owner && owner->TakesPresses()) owner->Lifted(Finger(finger));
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

void Touch::Press(Vec2 position, int finger) { events.push_back({Event::Kind::Press, finger, position}); }
void Touch::Move(Vec2 position, int finger) { events.push_back({Event::Kind::Move, finger, position}); }
void Touch::Lift(int finger) { events.push_back({Event::Kind::Release, finger, {}}); }

void Touch::LoseAll() {
    events.clear();
    for (Finger& finger : fingers) {
        finger.isLifted = true;
        if (Touchable* owner = std::exchange(finger.holder, nullptr)) owner->Lost();
    }
}

Visual* Touch::VisualAt(Vec2 position) { return TargetAt(position).visual; }
Touchable* Touch::TouchableAt(Vec2 position) { return TargetAt(position).owner; }

void Touch::Hand(int id, Touchable* to) {
    Finger* finger = Find(id);
    if (!finger || finger->holder == to) return;
    Touchable* previous = std::exchange(finger->holder, to);
    if (previous) previous->Lost();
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
        // Every press must last at least a frame, so a finger's second press waits for the next one.
        if (finger && finger->isLifted) break;
        events.pop_front();
        if (event.kind == Event::Kind::Press) {
            if (!finger) HandlePress(event);
        } else if (finger && event.kind == Event::Kind::Move) HandleMove(*finger, event.position);
        else if (finger) HandleRelease(*finger);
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

bool Touchable::Reaches(Vec2 position, float margin) const {
    const Node& node = *GetNode();
    auto* layout = node.Get<Area>();
    auto* visual = node.Get<Visual>();
    Box rect = layout ? layout->Room() : visual ? visual->Bounds() : Box{};
    Vec2 missing = Vec2{LeastReach(), LeastReach()} - rect.Size();
    Vec2 padding{std::max(missing.x / 2, 0.0f) + margin, std::max(missing.y / 2, 0.0f) + margin};
    return Covers(node, {rect.min - padding, rect.max + padding}, position);
}

void Touchable::Disabled() {
    for (Finger& finger : fingers) {
        if (finger.holder != this) continue;
        finger.holder = nullptr;
        Lost();
    }
}

}   // namespace engine
