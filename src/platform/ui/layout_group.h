#pragma once

#include "platform/ui/layout.h"

namespace engine {

// Inner margins. In JSON: one number for all sides, [horizontal, vertical] or [left, top, right, bottom].
struct Padding {
    float left = 0, top = 0, right = 0, bottom = 0;

    Vec2 Size() const { return {left + right, top + bottom}; }
    Rect Inset(const Rect& rect) const {
        return {{rect.min.x + left, rect.min.y + bottom}, {rect.max.x - right, rect.max.y - top}};
    }
};
void ReadValue(const Json& from, Padding& value, Reader& reader);
Json WriteValue(const Padding& value);
template <>
struct Description<Padding> {
    static std::string Text() { return "number, [horizontal, vertical] or [left, top, right, bottom]"; }
};

// Arranges the active children that have a Layout, in order, and sizes the node to fit them. For example, a label that
// grows with its text is a nine-slice sprite with a Row and a Text child.
class LayoutGroup : public Component {
public:
    enum class Alignment : uint8_t { Start, Center, End };

    Padding padding;
    Vec2 minSize, maxSize;                 // 0: no limit
    Alignment align = Alignment::Center;   // used when the children don't fill the rect
    bool fillWidth = false;                // stretch children to the full width, except sprites and fixed widths

    Vec2 ContentSize(Vec2 parentSize);
    void Arrange(const Rect& rect);
    // A subclass with settings of its own must add them.
    virtual void RecordInputs(LayoutInputs& inputs) const { inputs.Add(padding, minSize, maxSize, align, fillWidth); }

protected:
    // Both work inside the padding.
    virtual Vec2 MeasureChildren(const std::vector<Layout*>& children, Vec2 available) = 0;
    virtual void ArrangeChildren(const std::vector<Layout*>& children, const Rect& inside) = 0;

    static Vec2 PreferredSize(Layout& layout, Vec2 parentSize) { return layout.PreferredSize(parentSize); }
    static void ArrangeChild(Layout& layout, const Rect& parentRect) { layout.Arrange(parentRect); }
    float AlignOffset(float slack) const {
        return align == Alignment::Start ? 0 : align == Alignment::End ? slack : slack / 2;
    }

private:
    std::vector<Layout*> ManagedChildren() const;

    PROPERTIES(Component, padding, minSize, maxSize, align, fillWidth)
};

// Arranges children along one axis. Stretched children and those without a size share the remaining space.
class LinearLayoutGroup : public LayoutGroup {
public:
    float spacing = 0;

    void RecordInputs(LayoutInputs& inputs) const override {
        LayoutGroup::RecordInputs(inputs);
        inputs.Add(spacing);
    }

protected:
    LinearLayoutGroup(float Vec2::*mainAxis, float Vec2::*crossAxis) : mainAxis(mainAxis), crossAxis(crossAxis) {}
    Vec2 MeasureChildren(const std::vector<Layout*>& children, Vec2 available) override;
    void ArrangeChildren(const std::vector<Layout*>& children, const Rect& inside) override;

private:
    struct Lengths;
    Lengths Measure(const std::vector<Layout*>& children, Vec2 available) const;

    float Vec2::*mainAxis;
    float Vec2::*crossAxis;
    PROPERTIES(LayoutGroup, spacing)
};

// Left to right.
class Row : public LinearLayoutGroup {
public:
    Row() : LinearLayoutGroup(&Vec2::x, &Vec2::y) {}
    PROPERTIES(LinearLayoutGroup)
};

// Top to bottom.
class Column : public LinearLayoutGroup {
public:
    Column() : LinearLayoutGroup(&Vec2::y, &Vec2::x) {}
    PROPERTIES(LinearLayoutGroup)
};

// Equal cells, row by row.
class Grid : public LayoutGroup {
public:
    Grid() { align = Alignment::Start; }

    int columns = 0;   // 0: as many as fit
    Vec2 cellSize;     // 0: the size of the first child
    Vec2 spacing;

    void RecordInputs(LayoutInputs& inputs) const override {
        LayoutGroup::RecordInputs(inputs);
        inputs.Add(columns, cellSize, spacing);
    }

protected:
    Vec2 MeasureChildren(const std::vector<Layout*>& children, Vec2 available) override;
    void ArrangeChildren(const std::vector<Layout*>& children, const Rect& inside) override;

private:
    Vec2 CellSize(const std::vector<Layout*>& children, Vec2 available);
    int ColumnCount(Vec2 size, Vec2 available) const;
    PROPERTIES(LayoutGroup, columns, cellSize, spacing)
};

}   // namespace engine
