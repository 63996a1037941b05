#pragma once

#include "platform/ui/area.h"

namespace engine {

// Inner margins. In JSON: one number for all sides, [horizontal, vertical] or [left, top, right, bottom].
struct Padding {
    float left = 0, top = 0, right = 0, bottom = 0;

    Vec2 Size() const { return {left + right, top + bottom}; }
    Box Inside(const Box& rect) const {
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
class Arrangement : public Component {
public:
    enum class Begin : uint8_t { Start, Middle, End };

    Padding padding;
    Vec2 least, most;              // 0: no limit
    Begin align = Begin::Middle;   // used when the children don't fill the rect
    bool wide = false;             // stretch children to the full width, except sprites and fixed widths

    Vec2 OwnSize(Vec2 parentSize);
    void Place(const Box& rect);

protected:
    // Both work inside the padding.
    virtual Vec2 SizeOf(const std::vector<Area*>& children, Vec2 available) = 0;
    virtual void PlaceAll(const std::vector<Area*>& children, const Box& inside) = 0;

    static Vec2 Wish(Area& layout, Vec2 parentSize) { return layout.Wish(parentSize); }
    static void LayIn(Area& layout, const Box& parentRect) { layout.LayIn(parentRect); }
    float BeginOf(float slack) const { return align == Begin::Start ? 0 : align == Begin::End ? slack : slack / 2; }

private:
    std::vector<Area*> InRows() const;

    AUTHORED(Component, padding, least, most, align, wide)
};

// Arranges children along one axis. Stretched children and those without a size share the remaining space.
class Line : public Arrangement {
public:
    float spacing = 0;

protected:
    Line(float Vec2::*mainAxis, float Vec2::*crossAxis) : along(mainAxis), beside(crossAxis) {}
    Vec2 SizeOf(const std::vector<Area*>& children, Vec2 available) override;
    void PlaceAll(const std::vector<Area*>& children, const Box& inside) override;

private:
    struct Lengths;
    Lengths Measure(const std::vector<Area*>& children, Vec2 available) const;

    float Vec2::*along;
    float Vec2::*beside;
    AUTHORED(Arrangement, spacing)
};

// Left to right.
class Row : public Line {
public:
    Row() : Line(&Vec2::x, &Vec2::y) {}
    AUTHORED(Line)
};

// Top to bottom.
class Column : public Line {
public:
    Column() : Line(&Vec2::y, &Vec2::x) {}
    AUTHORED(Line)
};

// Equal cells, row by row.
class Grid : public Arrangement {
public:
    Grid() { align = Begin::Start; }

    int columns = 0;   // 0: as many as fit
    Vec2 cell;         // 0: the size of the first child
    Vec2 spacing;

protected:
    Vec2 SizeOf(const std::vector<Area*>& children, Vec2 available) override;
    void PlaceAll(const std::vector<Area*>& children, const Box& inside) override;

private:
    Vec2 CellSize(const std::vector<Area*>& children, Vec2 available);
    int ColumnCount(Vec2 size, Vec2 available) const;
    AUTHORED(Arrangement, columns, cell, spacing)
};

}   // namespace engine
