#pragma once

#include "platform/input/touch.h"

namespace engine {

// Scrolls its content vertically or horizontally, with inertia and elastic ends. A drag that starts on a child button
// scrolls instead of pressing it.
class ScrollView : public Touchable {
public:
    bool across = false;
    std::function<void()> moved;

    // Scroll position and its limits, in canvas units from the start of the content.
    float Offset() const { return offset; }
    virtual float First() const { return 0; }
    virtual float Last() const;
    enum class Go : uint8_t { Smoothly, AtOnce };
    void ScrollTo(float value, Go mode = Go::Smoothly);      // in real time
    void Reveal(const Node& node, Go mode = Go::Smoothly);   // scrolls as little as possible
    bool IsMoving() const { return isDragged || goal || speed != 0; }

    Node* Content() const { return content; }
    float Length() const;

    void Created() override;
    void Frame() override;
    void Disabled() override;
    void Pressed(const Finger& finger) override;
    void Dragged(const Finger& finger) override;
    void Lifted(const Finger& finger) override;
    void Lost() override;
    bool WantsDrag(Vec2 direction) const override { return across == (std::abs(direction.x) > std::abs(direction.y)); }

protected:
    // The offset to settle at after a drag ends at this speed (units/s), or nullopt to coast freely.
    virtual std::optional<float> RestAfter(float) { return {}; }

private:
    float Along(const Finger& finger) const;
    float ContentLength() const;
    void CatchRolling();
    void Roll(float seconds);
    void Apply();
    void ShowThumb();

    Node* content = nullptr;
    Node* thumb = nullptr;   // its parent is the track; both are hidden if the content fits

    float offset = 0, speed = 0;
    std::optional<float> goal;
    bool isDragged = false;
    float finger = 0;                 // along the scroll axis
    float grip = 0, gripBefore = 0;   // not clamped to the ends
    float applied = 0;
    AUTHORED(Touchable, across, content, thumb)
};

// A scroll view that snaps to centre one page. The pages are the content's active children.
class PagedView : public ScrollView {
public:
    std::function<void(int)> turned;   // called when the drag ends, before the view settles

    int Page() const { return page; }
    int PageCount() const { return static_cast<int>(Pages().size()); }
    void ShowPage(int index, Go mode = Go::Smoothly);   // doesn't call onPageChange

    void Started() override { ShowPage(page, Go::AtOnce); }
    float First() const override { return OffsetOf(0); }
    float Last() const override { return OffsetOf(PageCount() - 1); }

protected:
    std::optional<float> RestAfter(float speed) override;

private:
    std::vector<Node*> Pages() const;
    float OffsetOf(int index) const;

    int page = 0;
    AUTHORED(ScrollView, page)
};

}   // namespace engine
