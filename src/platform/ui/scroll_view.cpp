#include "platform/ui/scroll_view.h"

#include "platform/graphics/camera.h"
#include "platform/ui/area.h"

namespace engine {

namespace {

constexpr float friction = 2.4f;          // of a flick: the share of its speed that goes in a second, as an exponent
constexpr float leastSpeed = 20;          // units a second
constexpr float pull = 15;                // towards a goal, 1/s: there in about a third of a second
constexpr float give = 0.4f;              // beyond the ends it follows the finger by so much
constexpr float catches = 80;             // a finger put on what rolls faster than this stops it and presses nothing
constexpr float flickLooksAhead = 0.2f;   // s

}   // namespace

void ScrollView::Created() {
    // The content begins where the view begins.
    Area* area = content ? content->Get<Area>() : nullptr;
    if (!area) return LogFault(GetNode()->name + ": a scroll view needs a content with an Area");
    if (across && !area->right) area->left = area->left.value_or(0);
    if (!across && !area->bottom) area->top = area->top.value_or(0);
}

float ScrollView::Length() const {
    const Area* area = GetNode()->Get<Area>();
    return !area ? 0 : across ? area->Size().x : area->Size().y;
}

float ScrollView::ContentLength() const {
    const Area* area = content ? content->Get<Area>() : nullptr;
    return !area ? 0 : across ? area->Size().x : area->Size().y;
}

float ScrollView::Last() const { return std::max(ContentLength() - Length(), 0.0f); }

void ScrollView::ScrollTo(float value, Go go) {
    goal = std::clamp(value, First(), std::max(First(), Last()));
    if (go == Go::Smoothly) return;
    offset = *goal;
    goal.reset();
    speed = 0;
    Apply();
}

void ScrollView::Reveal(const Node& node, Go go) {
    const Area* area = node.Get<Area>();
    if (!area || !content) return;
    Vec2 begin{area->Room().min.x, area->Room().max.y}, end{area->Room().max.x, area->Room().min.y};
    const Box& room = content->Get<Area>()->Room();
    auto inContent = [&](Vec2 corner) {
        Vec2 place = content->ToLocal(node.ToWorld(corner));
        return across ? place.x - room.min.x : room.max.y - place.y;
    };
    float from = inContent(begin), to = inContent(end);
    if (from < offset) ScrollTo(from, go);
    else if (to > offset + Length()) ScrollTo(to - Length(), go);
}

// Fingers

float ScrollView::Along(const Finger& touch) const {
    Vec2 place = GetNode()->ToLocal(touch.place);
    return across ? -place.x : place.y;
}

void ScrollView::Pressed(const Finger& touch) {
    isDragged = true;
    goal.reset();
    speed = 0;
    finger = Along(touch);
    grip = gripBefore = offset;
}

void ScrollView::Dragged(const Finger& touch) {
    float now = Along(touch);
    grip += now - finger;
    finger = now;
}

void ScrollView::Lifted(const Finger&) { Lost(); }

void ScrollView::Lost() {
    isDragged = false;
    goal = RestAfter(speed);
}

void ScrollView::Disabled() {
    Touchable::Disabled();
    isDragged = false;
    speed = 0;
}

// A finger put on what rolls by stops it, and presses nothing there.
void ScrollView::CatchRolling() {
    for (const Finger& touch : Touch::Fingers()) {
        Touchable* holder = touch.holder;
        if (touch.isNew && holder && holder != this && holder->GetNode()->IsBelow(GetNode())) {
            return Touch::Hand(touch.number, this);
        }
    }
}

// Motion

void ScrollView::Frame() {
    if (std::abs(speed) > catches && !isDragged) CatchRolling();
    float first = First(), last = std::max(first, Last()), seconds = Time::RealDelta();
    if (isDragged) {
        speed = Mix(speed, (grip - gripBefore) / seconds, 0.5f);
        gripBefore = grip;
        float inside = std::clamp(grip, first, last);
        offset = inside + (grip - inside) * give;
    } else {
        if (!goal && (offset < first || offset > last)) goal = std::clamp(offset, first, last);
        Roll(seconds);
    }
    if (offset != applied) Apply();
    ShowThumb();
}

void ScrollView::Roll(float seconds) {
    if (goal) {
        // A spring that just doesn't swing.
        float away = offset - *goal, push = speed + pull * away, left = std::exp(-pull * seconds);
        offset = *goal + (away + push * seconds) * left;
        speed = (speed - pull * push * seconds) * left;
        if (std::abs(offset - *goal) > 0.5f || std::abs(speed) > leastSpeed) return;
        offset = *goal;
        goal.reset();
        speed = 0;
    } else if (speed != 0) {
        offset += speed * seconds;
        speed *= std::exp(-friction * seconds);
        if (std::abs(speed) < leastSpeed) speed = 0;
    }
}

void ScrollView::Apply() {
    applied = offset;
    if (Area* area = content ? content->Get<Area>() : nullptr) {
        area->SetShift(across ? Vec2{-offset, 0} : Vec2{0, offset});
    }
    if (moved) moved();
}

void ScrollView::ShowThumb() {
    Node* track = thumb ? thumb->Parent() : nullptr;
    Area* area = thumb ? thumb->Get<Area>() : nullptr;
    if (!track || !area) return;
    float length = Length(), whole = ContentLength();
    track->SetActive(whole > length + 1);
    if (!track->IsActive()) return;
    float size = std::max(length * length / whole, 48.0f);
    float begin = (length - size) * std::clamp(offset / std::max(whole - length, 1.0f), 0.0f, 1.0f);
    if (across) {
        area->width = size;
        area->left = begin;
    } else {
        area->height = size;
        area->top = begin;
    }
}

// Pages

std::vector<Node*> PagedView::Pages() const {
    std::vector<Node*> pages;
    for (size_t index = 0; Content() && index < Content()->ChildCount(); ++index) {
        Node* child = Content()->Child(index);
        if (child->IsActive() && child->Get<Area>()) pages.push_back(child);
    }
    return pages;
}

// The offset that puts a page into the middle of the view.
float PagedView::OffsetOf(int index) const {
    std::vector<Node*> pages = Pages();
    if (pages.empty()) return 0;
    Node& shown = *pages[static_cast<size_t>(std::clamp(index, 0, static_cast<int>(pages.size()) - 1))];
    const Box& room = Content()->Get<Area>()->Room();
    Vec2 middle = Content()->ToLocal(shown.ToWorld(shown.Get<Area>()->Room().Middle()));
    return (across ? middle.x - room.min.x : room.max.y - middle.y) - Length() / 2;
}

void PagedView::ShowPage(int index, Go go) {
    page = std::clamp(index, 0, std::max(PageCount() - 1, 0));
    ScrollTo(OffsetOf(page), go);
}

// One page at most for each flick.
std::optional<float> PagedView::RestAfter(float speed) {
    float there = Offset() + speed * flickLooksAhead;
    int nearest = page;
    for (int index : {page - 1, page + 1}) {
        if (index < 0 || index >= PageCount()) continue;
        if (std::abs(OffsetOf(index) - there) < std::abs(OffsetOf(nearest) - there)) nearest = index;
    }
    if (nearest != page) {
        page = nearest;
        if (turned) turned(page);
    }
    return OffsetOf(page);
}

COMPONENT(ScrollView)
COMPONENT(PagedView)

}   // namespace engine
