#pragma once

#include "platform/input/touch.h"

namespace engine {

// Shows a part of what is longer than itself, upright or across. It runs on after a flick, gives way at its ends and
// comes back; a drag that begins on one of its buttons moves it and presses nothing.
class ScrollView : public Touchable {
public:
    bool across = false;
    std::function<void()> moved;

    // How far the content has been moved from its beginning, in canvas units; where it rests first and last.
    float Offset() const { return offset; }
    virtual float First() const { return 0; }
    virtual float Last() const;
    enum class Go : uint8_t { Smoothly, AtOnce };
    void ScrollTo(float value, Go go = Go::Smoothly);      // in real time
    void Reveal(const Node& node, Go go = Go::Smoothly);   // as little as brings all of it into sight
    bool IsMoving() const { return isDragged || goal || speed != 0; }

    Node* Content() const { return content; }
    float Length() const;   // of what it shows at once

    void Created() override;
    void Frame() override;
    void Disabled() override;
    void Pressed(const Finger& finger) override;
    void Dragged(const Finger& finger) override;
    void Lifted(const Finger& finger) override;
    void Lost() override;
    bool WantsDrag(Vec2 way) const override { return across == (std::abs(way.x) > std::abs(way.y)); }

protected:
    // Where it is to rest after a drag that ends at this speed, in units a second; none: it runs on.
    virtual std::optional<float> RestAfter(float) { return {}; }

private:
    float Along(const Finger& finger) const;
    float ContentLength() const;
    void CatchRolling();
    void Roll(float seconds);
    void Apply();
    void ShowThumb();

    Node* content = nullptr;
    Node* thumb = nullptr;   // in a track as long as the view; both hide when all can be seen

    float offset = 0, speed = 0;
    std::optional<float> goal;
    bool isDragged = false;
    float finger = 0;                 // where it was last, along the way
    float grip = 0, gripBefore = 0;   // the offset that it holds, as if there were no ends; in the last frame
    float applied = 0;
    AUTHORED(Touchable, across, content, thumb)
};

// Comes to rest with one of its pages in the middle: the content's active children.
class PagedView : public ScrollView {
public:
    std::function<void(int)> turned;   // to another page, as soon as that is clear

    int Page() const { return page; }
    int PageCount() const { return static_cast<int>(Pages().size()); }
    void ShowPage(int index, Go go = Go::Smoothly);   // tells nobody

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
