#include "platform/ui/scroll_view.h"

#include "platform/graphics/camera.h"
#include "platform/ui/area.h"

namespace engine {

namespace {

constexpr float friction = 2.4f;           // 1/s, exponential decay of a fling's speed
constexpr float minSpeed = 20;             // units/s
constexpr float springRate = 15;           // 1/s; settles in about a third of a second
constexpr float overscrollFactor = 0.4f;   // fraction of the drag applied past the ends
constexpr float catchSpeed = 80;           // units/s; above this a touch stops the fling instead of pressing a child
constexpr float flingLookAhead = 0.2f;     // s

}   // namespace

void ScrollView::Created() {
    // Anchor the content to the start of the view.
    Area* layout = content ? content->Get<Area>() : nullptr;
    if (!layout) return LogFault(GetNode()->name + ": a scroll view needs a content node with a Layout");
    if (across && !layout->right) layout->left = layout->left.value_or(0);
    if (!across && !layout->bottom) layout->top = layout->top.value_or(0);
}

float ScrollView::Length() const {
    const Area* layout = GetNode()->Get<Area>();
    return !layout ? 0 : across ? layout->Size().x : layout->Size().y;
}

float ScrollView::ContentLength() const {
    const Area* layout = content ? content->Get<Area>() : nullptr;
    return !layout ? 0 : across ? layout->Size().x : layout->Size().y;
}

float ScrollView::Last() const { return std::max(ContentLength() - Length(), 0.0f); }

void ScrollView::ScrollTo(float value, Go mode) {
    goal = std::clamp(value, First(), std::max(First(), Last()));
    if (mode == Go::Smoothly) return;
    offset = *goal;
    goal.reset();
    speed = 0;
    Apply();
}

void ScrollView::Reveal(const Node& node, Go mode) {
    const Area* layout = node.Get<Area>();
    if (!layout || !content) return;
    Vec2 begin{layout->Room().min.x, layout->Room().max.y}, end{layout->Room().max.x, layout->Room().min.y};
    const Box& rect = content->Get<Area>()->Room();
    auto inContent = [&](Vec2 corner) {
        Vec2 position = content->ToLocal(node.ToWorld(corner));
        return across ? position.x - rect.min.x : rect.max.y - position.y;
    };
    float from = inContent(begin), to = inContent(end);
    if (from < offset) ScrollTo(from, mode);
    else if (to > offset + Length()) ScrollTo(to - Length(), mode);
}

// Touch input

float ScrollView::Along(const Finger& touch) const {
    Vec2 position = GetNode()->ToLocal(touch.place);
    return across ? -position.x : position.y;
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

// Takes over a new touch on a child, so that it stops the fling instead of pressing the child.
void ScrollView::CatchRolling() {
    for (const Finger& touch : Touch::Fingers()) {
        Touchable* owner = touch.holder;
        if (touch.isNew && owner && owner != this && owner->GetNode()->IsBelow(GetNode())) {
            return Touch::Hand(touch.number, this);
        }
    }
}

// Motion

void ScrollView::Frame() {
    if (std::abs(speed) > catchSpeed && !isDragged) CatchRolling();
    float first = First(), last = std::max(first, Last()), seconds = Time::RealDelta();
    if (isDragged) {
        speed = Mix(speed, (grip - gripBefore) / seconds, 0.5f);
        gripBefore = grip;
        float clamped = std::clamp(grip, first, last);
        offset = clamped + (grip - clamped) * overscrollFactor;
    } else {
        if (!goal && (offset < first || offset > last)) goal = std::clamp(offset, first, last);
        Roll(seconds);
    }
    if (offset != applied) Apply();
    ShowThumb();
}

void ScrollView::Roll(float seconds) {
    if (goal) {
        // Critically damped spring.
        float displacement = offset - *goal, push = speed + springRate * displacement,
              decay = std::exp(-springRate * seconds);
        offset = *goal + (displacement + push * seconds) * decay;
        speed = (speed - springRate * push * seconds) * decay;
        if (std::abs(offset - *goal) > 0.5f || std::abs(speed) > minSpeed) return;
        offset = *goal;
        goal.reset();
        speed = 0;
    } else if (speed != 0) {
        offset += speed * seconds;
        speed *= std::exp(-friction * seconds);
        if (std::abs(speed) < minSpeed) speed = 0;
    }
}

void ScrollView::Apply() {
    applied = offset;
    if (Area* layout = content ? content->Get<Area>() : nullptr) {
        layout->SetShift(across ? Vec2{-offset, 0} : Vec2{0, offset});
    }
    if (moved) moved();
}

void ScrollView::ShowThumb() {
    Node* track = thumb ? thumb->Parent() : nullptr;
    Area* layout = thumb ? thumb->Get<Area>() : nullptr;
    if (!track || !layout) return;
    float length = Length(), contentLength = ContentLength();
    track->SetActive(contentLength > length + 1);
    if (!track->IsActive()) return;
    float size = std::max(length * length / contentLength, 48.0f);
    float begin = (length - size) * std::clamp(offset / std::max(contentLength - length, 1.0f), 0.0f, 1.0f);
    if (across) {
        layout->width = size;
        layout->left = begin;
    } else {
        layout->height = size;
        layout->top = begin;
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

// The offset that centres a page.
float PagedView::OffsetOf(int index) const {
    std::vector<Node*> pages = Pages();
    if (pages.empty()) return 0;
    Node& pageNode = *pages[static_cast<size_t>(std::clamp(index, 0, static_cast<int>(pages.size()) - 1))];
    const Box& rect = Content()->Get<Area>()->Room();
    Vec2 center = Content()->ToLocal(pageNode.ToWorld(pageNode.Get<Area>()->Room().Middle()));
    return (across ? center.x - rect.min.x : rect.max.y - center.y) - Length() / 2;
}

void PagedView::ShowPage(int index, Go mode) {
    page = std::clamp(index, 0, std::max(PageCount() - 1, 0));
    ScrollTo(OffsetOf(page), mode);
}

// A fling moves by one page at most.
std::optional<float> PagedView::RestAfter(float speed) {
    float projected = Offset() + speed * flingLookAhead;
    int nearest = page;
    for (int index : {page - 1, page + 1}) {
        if (index < 0 || index >= PageCount()) continue;
        if (std::abs(OffsetOf(index) - projected) < std::abs(OffsetOf(nearest) - projected)) nearest = index;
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
