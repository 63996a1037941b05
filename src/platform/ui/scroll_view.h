#pragma once

#include "platform/input/touch.h"

namespace engine {

// Scrolls its content vertically or horizontally, with inertia and elastic ends. A drag that starts on a child button
// scrolls instead of pressing it.
class ScrollView : public Touchable {
public:
    bool horizontal = false;
    std::function<void()> onScroll;

    // Scroll position and its limits, in canvas units from the start of the content.
    float Offset() const { return offset; }
    virtual float MinOffset() const { return 0; }
    virtual float MaxOffset() const;
    enum class ScrollMode : uint8_t { Smooth, Instant };
    void ScrollTo(float value, ScrollMode mode = ScrollMode::Smooth);   // in real time
    // Follows content that has moved, while a drag or fling goes on.
    void Shift(float by);
    bool IsMoving() const { return isDragged || target || speed != 0; }

    Node* Content() const { return content; }
    float ViewportLength() const;

    void OnCreate() override;
    void Update() override;
    void OnDisable() override;
    void OnTouchBegin(const Finger& finger) override;
    void OnTouchMove(const Finger& finger) override;
    void OnTouchEnd(const Finger& finger) override;
    void OnTouchCancel() override;
    bool OnWheel(float steps) override;
    bool WantsDrag(Vec2 direction) const override {
        return horizontal == (std::abs(direction.x) > std::abs(direction.y));
    }

protected:
    // The offset to settle at after a drag ends at this speed (units/s), or nullopt to coast freely.
    virtual std::optional<float> SnapTarget(float) { return {}; }

private:
    float AxisPosition(const Finger& finger) const;
    float ContentLength() const;
    void CatchFling();
    void Coast(float seconds);
    void ApplyOffset();
    void UpdateThumb();

    Node* content = nullptr;
    Optional<Node*> thumb;   // its parent is the track; both are hidden if the content fits

    float offset = 0, speed = 0;
    std::optional<float> target;
    bool isDragged = false;
    float lastFingerPosition = 0;                   // along the scroll axis
    float dragOffset = 0, previousDragOffset = 0;   // not clamped to the ends
    float appliedOffset = 0;
    PROPERTIES(Touchable, horizontal, content, thumb)
};

// A scroll view that snaps to centre one page. The pages are the content's active children.
class PagedView : public ScrollView {
public:
    std::function<void(int)> onPageChange;   // called when the drag ends, before the view settles

    int Page() const { return page; }
    int PageCount() const { return static_cast<int>(Pages().size()); }
    void ShowPage(int index, ScrollMode mode = ScrollMode::Smooth);   // doesn't call onPageChange

    bool OnWheel(float steps) override;
    void Start() override { ShowPage(page, ScrollMode::Instant); }
    float MinOffset() const override { return OffsetOf(0); }
    float MaxOffset() const override { return OffsetOf(PageCount() - 1); }

protected:
    std::optional<float> SnapTarget(float speed) override;

private:
    std::vector<Node*> Pages() const;
    float OffsetOf(int index) const;

    int page = 0;
    PROPERTIES(ScrollView, page)
};

}   // namespace engine
