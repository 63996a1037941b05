/*
 * Turns queued touch and wheel events into calls on Touchable widgets. Press, Move, Release and
 * Wheel only fill the queue; Dispatch empties it once per frame, hit-tests each press and makes
 * the widget found the finger's owner. The owner then gets the moves and the release, unless the
 * finger is transferred to another widget, the owner is disabled or everything is cancelled. The
 * finger list is shared by all of this and keeps a released finger until the next Dispatch, so
 * that others can see the release.
 */
#include "platform/input/touch.h"

#include <deque>

#include "platform/graphics/camera.h"
#include "platform/graphics/renderer.h"
#include "platform/graphics/visual.h"
#include "platform/input/input_blocker.h"
#include "platform/input/keys.h"
#include "platform/ui/fading_group.h"
#include "platform/ui/layout.h"

namespace engine {

COMPONENT(InputBlocker)

namespace {

constexpr float dragThreshold = 14 / canvasUnits;         // smaller movements still count as a tap
constexpr float doubleClickDistance = 88 / canvasUnits;   // a finger is less exact than a mouse
constexpr double doubleClickTime = 0.35;                  // s, counted in frames: a slow load must not use it up

struct Event {
    enum class Kind : uint8_t { Press, Move, Release, Wheel } kind;
    int finger;
    Vec2 position;
    float steps = 0;
};

std::deque<Event> events;
std::vector<Finger> fingers;

struct Press {
    Ref<Touchable> owner;
    Vec2 position;
    // Early enough that a press at time 0 isn't the second of a double click: the difference is
    // 0.35, which is not below the limit.
    double time = -doubleClickTime;
};
Press lastPress;

// The pointer is valid only until a finger is added or removed.
Finger* Find(int id) {
    auto found = std::find_if(fingers.begin(), fingers.end(), [&](auto& finger) { return finger.id == id; });
    return found == fingers.end() ? nullptr : &*found;
}

bool OwnsFinger(const Touchable* touchable) {
    return std::any_of(fingers.begin(), fingers.end(), [&](auto& finger) { return finger.owner == touchable; });
}

bool Covers(const Node& node, const Rect& rect, Vec2 position, float margin = 0) {
    // Empty rects and nodes scaled to zero can't be hit.
    if (rect.Size().x <= 0 || rect.Size().y <= 0 || Cross(node.WorldMatrix().right, node.WorldMatrix().up) == 0)
        return false;
    // The position is compared in the node's own space, so rotation and scale are accounted for,
    // and the margin is in local units.
    return rect.Expanded(margin).Contains(node.ToLocal(position));
}

// False if an enclosing mask clips the position or an enclosing group lets touches through.
bool IsHittable(const Node& node, Vec2 position) {
    for (const Node* ancestor = &node; ancestor; ancestor = ancestor->Parent()) {
        if (auto* mask = ancestor->Get<Mask>();
            mask && mask->IsActiveAndEnabled() && !Covers(*ancestor, mask->LocalRect(), position))
            return false;
        if (auto* group = ancestor->Get<FadingGroup>(); group && !group->blocksTouches) return false;
    }
    return true;
}

// Searches from the visual's node upwards, so a press on a label inside a button finds the button.
Touchable* FindTouchable(const Visual& visual) {
    for (Node* node = visual.GetNode(); node; node = node->Parent()) {
        for (const auto& component : node->Components()) {
            auto* found = dynamic_cast<Touchable*>(component.get());
            if (found && found->IsActiveAndEnabled()) return found;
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
    std::vector<Visual*> visuals = Renderer::CanvasVisuals();
    Target target;
    // The list is in draw order, so walking it backwards meets the frontmost visual first. After a
    // hit, next points just past it.
    auto next = visuals.rbegin();
    for (; next != visuals.rend() && !target.visual; ++next) {
        Visual& visual = **next;
        const Node& node = *visual.GetNode();
        if (visual.pressable && Covers(node, visual.Bounds(), position) && IsHittable(node, position)) {
            target = {&visual, FindTouchable(visual)};
        }
    }
    // A direct hit on a button loses only to a near miss on one of its descendants.
    const Node* hit = target.owner && target.owner->MinTouchSize() > 0 ? target.owner->GetNode() : nullptr;
    // Covers only the visuals in front of the direct hit and the hit itself, so a near miss can't
    // reach a button hidden behind it. If nothing was hit, all visuals are candidates.
    for (auto candidate = visuals.rbegin(); candidate != next; ++candidate) {
        Touchable* near = (*candidate)->pressable ? (*candidate)->GetNode()->Get<Touchable>() : nullptr;
        if (near && near->IsActiveAndEnabled() && near->MinTouchSize() > 0 && near->HitTest(position) &&
            (!hit || near->GetNode()->IsDescendantOf(hit)) && IsHittable(*near->GetNode(), position)) {
            return {*candidate, near};
        }
    }
    return target;
}

bool IsCurtain(const Visual& visual) {
    auto* blocker = visual.GetNode()->Get<InputBlocker>();
    return blocker && blocker->isCurtain;
}

// The second click of a double click must not tap what the first one has opened or uncovered, even if that one hit no
// widget: it may have hastened a screen that was still appearing.
bool IsAccidental(const Press& press, const Press& last) {
    // The last condition tells a changed screen from a quick player. Tapping two neighbouring
    // buttons in a row is fine, because the first is still where it was pressed; if something else
    // is there now, the second press is accidental. It comes last because it needs another hit
    // test.
    return press.owner != last.owner && press.time - last.time < doubleClickTime &&
           Distance(press.position, last.position) < doubleClickDistance && TargetAt(last.position).owner != last.owner;
}

void HandlePress(const Event& event) {
    Target target = TargetAt(event.position);
    Finger& finger = fingers.emplace_back();
    finger.id = event.finger;
    finger.position = finger.start = event.position;
    finger.isNew = true;
    // Any pressable visual counts, even without a widget, so a finger on a plain panel doesn't
    // steer.
    finger.overCanvas = target.visual && !IsCurtain(*target.visual);
    if (!InputBlocker::IsBlocking()) {   // or the press has no effect, and the next one is a first click
        const Press press{target.owner, event.position, Time::RealNow()};
        finger.isAccidental = IsAccidental(press, lastPress);
        lastPress = press;
    }
    // A widget follows one finger at a time. Another finger on it is still listed, but has no
    // owner.
    if (!target.owner || OwnsFinger(target.owner)) return;
    finger.owner = target.owner;
    // The owner is set before the callback, so a Transfer from inside it finds the right state.
    // The callback gets a copy of the finger.
    if (target.owner->AcceptsInput()) target.owner->OnTouchBegin(Finger(finger));
}

// Gives the drag to the first Touchable, from the owner up, that wants this direction.
void OfferDrag(Finger& finger, Vec2 direction) {
    // The owner is asked first and keeps the finger if it wants the drag. Otherwise an ancestor,
    // such as a list around a button, can take over, and if none wants it, nothing changes.
    for (Node* node = finger.owner->GetNode(); node; node = node->Parent()) {
        for (const auto& component : node->Components()) {
            auto* candidate = dynamic_cast<Touchable*>(component.get());
            if (!candidate || !candidate->IsActiveAndEnabled() || !candidate->AcceptsInput() ||
                !candidate->WantsDrag(direction))
                continue;
            if (candidate != finger.owner) Touch::Transfer(finger.id, candidate);
            return;
        }
    }
}

void HandleWheel(const Event& event) {
    Visual* visual = TargetAt(event.position).visual;
    for (Node* node = visual ? visual->GetNode() : nullptr; node; node = node->Parent()) {
        auto* touchable = node->Get<Touchable>();
        // A widget that returns false from OnWheel passes the wheel on to its ancestors.
        if (touchable && touchable->IsActiveAndEnabled() && touchable->AcceptsInput() &&
            touchable->OnWheel(event.steps))
            return;
    }
}

void HandleMove(Finger& finger, Vec2 position) {
    // Measured before the position changes, so that the drag is offered at the move that crosses
    // the threshold and not at each one after it.
    bool wasDrag = Distance(finger.position, finger.start) >= dragThreshold;
    // Added up because several moves can arrive in one frame; Dispatch resets it.
    finger.delta += position - finger.position;
    finger.position = position;
    if (!finger.owner) return;
    if (!wasDrag && Distance(position, finger.start) >= dragThreshold) OfferDrag(finger, position - finger.start);
    // OfferDrag may have changed the owner, so it is read again. A new one has had its
    // OnTouchBegin by now.
    if (finger.owner && finger.owner->AcceptsInput()) finger.owner->OnTouchMove(Finger(finger));
}

void HandleRelease(Finger& finger) {
    finger.isReleased = true;
    // Cleared before the callback: a widget that disables itself in OnTouchEnd would otherwise get
    // OnTouchCancel from OnDisable as well.
    Touchable* owner = std::exchange(finger.owner, nullptr);
    if (!owner) return;
    if (owner->AcceptsInput() && !finger.isAccidental) owner->OnTouchEnd(Finger(finger));
    else owner->OnTouchCancel();
}

}   // namespace

const std::vector<Finger>& Touch::Fingers() { return fingers; }

// Returns the earliest finger that wasn't pressed on the canvas, including one released in this
// frame.
const Finger* Touch::SteeringFinger() {
    if (InputBlocker::IsBlocking()) return nullptr;
    auto found = std::find_if(fingers.begin(), fingers.end(), [](auto& finger) { return !finger.overCanvas; });
    return found == fingers.end() ? nullptr : &*found;
}

bool Touch::IsOverCanvas() {
    return std::any_of(fingers.begin(), fingers.end(), [](auto& finger) { return finger.overCanvas; });
}

void Touch::Press(Vec2 position, int finger) { events.push_back({Event::Kind::Press, finger, position}); }
void Touch::Move(Vec2 position, int finger) { events.push_back({Event::Kind::Move, finger, position}); }
void Touch::Release(int finger) { events.push_back({Event::Kind::Release, finger, {}}); }
void Touch::Wheel(Vec2 position, float steps) { events.push_back({Event::Kind::Wheel, 0, position, steps}); }

void Touch::CancelAll() {
    events.clear();
    // The next press is then a first click, whatever came before.
    lastPress = {};
    for (Finger& finger : fingers) {
        finger.isReleased = true;
        if (Touchable* owner = std::exchange(finger.owner, nullptr)) owner->OnTouchCancel();
    }
}

Visual* Touch::VisualAt(Vec2 position) { return TargetAt(position).visual; }
Touchable* Touch::TouchableAt(Vec2 position) { return TargetAt(position).owner; }

// Takes the finger from its owner, who gets a cancel, and starts a touch on the new one. With null
// it is only taken away.
void Touch::Transfer(int id, Touchable* to) {
    Finger* finger = Find(id);
    if (!finger || finger->owner == to) return;
    Touchable* previous = std::exchange(finger->owner, to);
    if (previous) previous->OnTouchCancel();
    if (to) to->OnTouchBegin(Finger(*finger));
}

void Touch::Dispatch() {
    Keys::BeginFrame();
    // These were released during an earlier Dispatch or by CancelAll, and have been visible since.
    std::erase_if(fingers, [](const Finger& finger) { return finger.isReleased; });
    for (Finger& finger : fingers) {
        finger.isNew = false;
        finger.delta = {};
    }
    while (!events.empty()) {
        // A copy, because the entry is removed before the handlers run, and a callback may clear
        // the queue through CancelAll.
        Event event = events.front();
        Finger* finger = Find(event.finger);
        // Every press must last at least a frame, so a finger's second press waits for the next one.
        if (finger && finger->isReleased) break;
        events.pop_front();
        if (event.kind == Event::Kind::Wheel) HandleWheel(event);
        else if (event.kind == Event::Kind::Press) {
            // A press of a finger that is already down is ignored.
            if (!finger) HandlePress(event);
        } else if (finger && event.kind == Event::Kind::Move) HandleMove(*finger, event.position);
        else if (finger) HandleRelease(*finger);
    }
    // Checked after the touches, because their callbacks may have enabled a blocker.
    if (InputBlocker::IsBlocking()) Keys::Consume();
}

void Touchable::SetInteractable(bool value) {
    if (interactable == value) return;
    interactable = value;
    OnInteractableChange();
}

// Evaluated anew for every callback, so a blocker or a disabled group takes effect in the middle
// of a touch.
bool Touchable::AcceptsInput() const {
    if ((!interactable && !WantsTouchesWhenDisabled()) || InputBlocker::IsBlocking()) return false;
    for (const Node* node = GetNode(); node; node = node->Parent()) {
        if (auto* group = node->Get<FadingGroup>(); group && !group->interactable) return false;
    }
    return true;
}

bool Touchable::HitTest(Vec2 position, float margin) const {
    const Node& node = *GetNode();
    auto* layout = node.Get<Layout>();
    auto* visual = node.Get<Visual>();
    // Without a layout or a visual the rect is empty, and then only a minimum touch size or a
    // margin makes it hittable.
    Rect rect = layout ? layout->LocalRect() : visual ? visual->Bounds() : Rect{};
    Vec2 missing = Vec2{MinTouchSize(), MinTouchSize()} - rect.Size();
    // Grows a small rect evenly to the minimum size. With a minimum of 88, a rect of 60 x 100 gets
    // 14 on the left and right and nothing above and below. The margin is added in any case.
    Vec2 padding{std::max(missing.x / 2, 0.0f) + margin, std::max(missing.y / 2, 0.0f) + margin};
    return Covers(node, {rect.min - padding, rect.max + padding}, position);
}

// Fingers on the widget lose their owner but stay in the list until they are released.
void Touchable::OnDisable() {
    for (Finger& finger : fingers) {
        if (finger.owner != this) continue;
        finger.owner = nullptr;
        OnTouchCancel();
    }
}

}   // namespace engine
