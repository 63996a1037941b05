#pragma once

#include "platform/ui/area.h"

namespace engine {

// What is left free inside a room: one number for all sides, [across, upright] or [left, top, right, bottom].
struct Padding {
    float left = 0, top = 0, right = 0, bottom = 0;

    Vec2 Size() const { return {left + right, top + bottom}; }
    Box Inside(const Box& room) const {
        return {{room.min.x + left, room.min.y + bottom}, {room.max.x - right, room.max.y - top}};
    }
};
void ReadValue(const Json& from, Padding& value, Reader& reader);
Json WriteValue(const Padding& value);
template <>
struct Description<Padding> {
    static std::string Text() { return "number, [across, upright] or [left, top, right, bottom]"; }
};

// Lays out the active children that have an Area, in their order, and makes the node as large as they need: a plate
// that grows with its text is a nine-slice with a Row and a Text in it.
class Arrangement : public Component {
public:
    enum class Begin : uint8_t { Start, Middle, End };

    Padding padding;
    Vec2 least, most;              // however little or much stands in it; 0: no limit
    Begin align = Begin::Middle;   // of what doesn't fill the room
    bool wide = false;             // all but pictures and what has a width share the whole width

    Vec2 OwnSize(Vec2 around);
    void Place(const Box& room);

protected:
    // Of the children, in the room inside the padding.
    virtual Vec2 SizeOf(const std::vector<Area*>& areas, Vec2 most) = 0;
    virtual void PlaceAll(const std::vector<Area*>& areas, const Box& inside) = 0;

    static Vec2 Wish(Area& area, Vec2 around) { return area.Wish(around); }
    static void LayIn(Area& area, const Box& around) { area.LayIn(around); }
    float BeginOf(float free) const { return align == Begin::Start ? 0 : align == Begin::End ? free : free / 2; }

private:
    std::vector<Area*> InRows() const;

    AUTHORED(Component, padding, least, most, align, wide)
};

// One after the other. What has no length of its own, or is stretched along the line, shares what is left over.
class Line : public Arrangement {
public:
    float spacing = 0;

protected:
    Line(float Vec2::*along, float Vec2::*beside) : along(along), beside(beside) {}
    Vec2 SizeOf(const std::vector<Area*>& areas, Vec2 most) override;
    void PlaceAll(const std::vector<Area*>& areas, const Box& inside) override;

private:
    struct Lengths;
    Lengths Measure(const std::vector<Area*>& areas, Vec2 most) const;

    float Vec2::*along;
    float Vec2::*beside;
    AUTHORED(Arrangement, spacing)
};

// Side by side.
class Row : public Line {
public:
    Row() : Line(&Vec2::x, &Vec2::y) {}
    AUTHORED(Line)
};

// One below the other.
class Column : public Line {
public:
    Column() : Line(&Vec2::y, &Vec2::x) {}
    AUTHORED(Line)
};

// Equal cells, row by row.
class Grid : public Arrangement {
public:
    Grid() { align = Begin::Start; }

    int columns = 0;   // 0: as many as there is room for
    Vec2 cell;         // 0: as large as the first child
    Vec2 spacing;

protected:
    Vec2 SizeOf(const std::vector<Area*>& areas, Vec2 most) override;
    void PlaceAll(const std::vector<Area*>& areas, const Box& inside) override;

private:
    Vec2 CellSize(const std::vector<Area*>& areas, Vec2 most);
    int ColumnCount(Vec2 size, Vec2 most) const;
    AUTHORED(Arrangement, columns, cell, spacing)
};

}   // namespace engine
