#include "platform/ui/scroll_view.h"

#include "platform/graphics/camera.h"
#include "platform/ui/layout.h"

namespace engine {

namespace {

constexpr float friction = 2.4f;           // 1/s, exponential decay of a fling's speed
constexpr float minSpeed = 20;             // units/s
constexpr float springRate = 15;           // 1/s; settles in about a third of a second
constexpr float overscrollFactor = 0.4f;   // fraction of the drag applied past the ends
constexpr float catchSpeed = 80;           // units/s; above this a touch stops the fling instead of pressing a child
constexpr float wheelStep = 140;           // units per notch
constexpr float flingLookAhead = 0.2f;     // s

}   // namespace

void ScrollView::OnCreate() {
    // Anchor the content to the start of the view.
    Layout* layout = content ? content->Get<Layout>() : nullptr;
    if (!layout) return LogError(GetNode()->name + ": a scroll view needs a content node with a Layout");
    if (horizontal && !layout->right) layout->left = layout->left.value_or(0);
    if (!horizontal && !layout->bottom) layout->top = layout->top.value_or(0);
}

float ScrollView::ViewportLength() const {
    const Layout* layout = GetNode()->Get<Layout>();
    return !layout ? 0 : horizontal ? layout->Size().x : layout->Size().y;
}

float ScrollView::ContentLength() const {
    const Layout* layout = content ? content->Get<Layout>() : nullptr;
    return !layout ? 0 : horizontal ? layout->Size().x : layout->Size().y;
}

float ScrollView::MaxOffset() const { return std::max(ContentLength() - ViewportLength(), 0.0f); }

void ScrollView::ScrollTo(float value, ScrollMode mode) {
    target = std::clamp(value, MinOffset(), std::max(MinOffset(), MaxOffset()));
    if (mode == ScrollMode::Smooth) return;
    offset = *target;
    target.reset();
    speed = 0;
    ApplyOffset();
}

void ScrollView::Shift(float by) {
    by = std::max(by, std::min(MinOffset() - offset, 0.0f));   // or a gap would open at the start
    for (float* value : {&offset, &dragOffset, &previousDragOffset}) *value += by;
    if (target) ScrollTo(*target + by);
    ApplyOffset();
}

// Touch input

float ScrollView::AxisPosition(const Finger& touch) const {
    Vec2 position = GetNode()->ToLocal(touch.position);
    return horizontal ? -position.x : position.y;
}

void ScrollView::OnTouchBegin(const Finger& touch) {
    isDragged = true;
    target.reset();
    speed = 0;
    lastFingerPosition = AxisPosition(touch);
    dragOffset = previousDragOffset = offset;
}

void ScrollView::OnTouchMove(const Finger& touch) {
    float now = AxisPosition(touch);
    dragOffset += now - lastFingerPosition;
    lastFingerPosition = now;
}

void ScrollView::OnTouchEnd(const Finger&) { OnTouchCancel(); }

void ScrollView::OnTouchCancel() {
    isDragged = false;
    target = SnapTarget(speed);
}

bool ScrollView::OnWheel(float steps) {
    if (!isDragged) ScrollTo(target.value_or(offset) + steps * wheelStep);
    return true;
}

void ScrollView::OnDisable() {
    Touchable::OnDisable();
    isDragged = false;
    speed = 0;
}

// Takes over a new touch on a child, so that it stops the fling instead of pressing the child.
void ScrollView::CatchFling() {
    for (const Finger& touch : Touch::Fingers()) {
        Touchable* owner = touch.owner;
        if (touch.isNew && owner && owner != this && owner->GetNode()->IsDescendantOf(GetNode())) {
            return Touch::Transfer(touch.id, this);
        }
    }
}

// Motion

void ScrollView::Update() {
    if (std::abs(speed) > catchSpeed && !isDragged) CatchFling();
    float first = MinOffset(), last = std::max(first, MaxOffset()), seconds = Time::RealDelta();
    if (isDragged) {
        speed = Lerp(speed, (dragOffset - previousDragOffset) / seconds, 0.5f);
        previousDragOffset = dragOffset;
        float clamped = std::clamp(dragOffset, first, last);
        offset = clamped + (dragOffset - clamped) * overscrollFactor;
    } else {
        if (!target && (offset < first || offset > last)) target = std::clamp(offset, first, last);
        Coast(seconds);
    }
    if (offset != appliedOffset) ApplyOffset();
    UpdateThumb();
}

void ScrollView::Coast(float seconds) {
    if (target) {
        // Critically damped spring.
        float displacement = offset - *target, push = speed + springRate * displacement,
              decay = std::exp(-springRate * seconds);
        offset = *target + (displacement + push * seconds) * decay;
        speed = (speed - springRate * push * seconds) * decay;
        if (std::abs(offset - *target) > 0.5f || std::abs(speed) > minSpeed) return;
        offset = *target;
        target.reset();
        speed = 0;
    } else if (speed != 0) {
        offset += speed * seconds;
        speed *= std::exp(-friction * seconds);
        if (std::abs(speed) < minSpeed) speed = 0;
    }
}

void ScrollView::ApplyOffset() {
    appliedOffset = offset;
    if (Layout* layout = content ? content->Get<Layout>() : nullptr) {
        layout->SetOffset(horizontal ? Vec2{-offset, 0} : Vec2{0, offset});
    }
    if (onScroll) onScroll();
}

void ScrollView::UpdateThumb() {
    Node* track = thumb ? thumb->Parent() : nullptr;
    Layout* layout = thumb ? thumb->Get<Layout>() : nullptr;
    if (!track || !layout) return;
    float length = ViewportLength(), contentLength = ContentLength();
    track->SetActive(contentLength > length + 1);
    if (!track->IsActive()) return;
    float size = std::max(length * length / contentLength, 48.0f);
    float begin = (length - size) * std::clamp(offset / std::max(contentLength - length, 1.0f), 0.0f, 1.0f);
    if (horizontal) {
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
        if (child->IsActive() && child->Get<Layout>()) pages.push_back(child);
    }
    return pages;
}

// The offset that centres a page.
float PagedView::OffsetOf(int index) const {
    std::vector<Node*> pages = Pages();
    if (pages.empty()) return 0;
    Node& pageNode = *pages[static_cast<size_t>(std::clamp(index, 0, static_cast<int>(pages.size()) - 1))];
    const Rect& rect = Content()->Get<Layout>()->LocalRect();
    Vec2 center = Content()->ToLocal(pageNode.ToWorld(pageNode.Get<Layout>()->LocalRect().Center()));
    return (horizontal ? center.x - rect.min.x : rect.max.y - center.y) - ViewportLength() / 2;
}

void PagedView::ShowPage(int index, ScrollMode mode) {
    page = std::clamp(index, 0, std::max(PageCount() - 1, 0));
    ScrollTo(OffsetOf(page), mode);
}

// One page per turn of the wheel, however fast it turns.
bool PagedView::OnWheel(float steps) {
    if (IsMoving() || steps == 0) return true;
    int previous = page;
    ShowPage(page + (steps > 0 ? 1 : -1));
    if (page != previous) InvokeCallback(onPageChange, page);
    return true;
}

// A fling moves by one page at most.
std::optional<float> PagedView::SnapTarget(float speed) {
    float projected = Offset() + speed * flingLookAhead;
    int nearest = page;
    for (int index : {page - 1, page + 1}) {
        if (index < 0 || index >= PageCount()) continue;
        if (std::abs(OffsetOf(index) - projected) < std::abs(OffsetOf(nearest) - projected)) nearest = index;
    }
    if (nearest != page) {
        page = nearest;
        if (onPageChange) onPageChange(page);
    }
    return OffsetOf(page);
}

COMPONENT(ScrollView)
COMPONENT(PagedView)

}   // namespace engine
