#include "platform/ui/arrangement.h"

#include "platform/graphics/text.h"

namespace engine {

void ReadValue(const Json& from, Padding& value, Reader& reader) {
    float sides[4]{};
    if (from.IsNumber()) {
        std::fill_n(sides, 4, static_cast<float>(from.AsNumber()));
    } else if (from.IsList() && (from.Size() == 2 || from.Size() == 4)) {
        for (size_t side = 0; side < 4; ++side) {
            sides[side] = static_cast<float>(from[side % from.Size()].AsNumber());
        }
    } else return reader.Fault("should be " + Description<Padding>::Text());
    value = {sides[0], sides[1], sides[2], sides[3]};
}

Json WriteValue(const Padding& value) {
    Json list = Json::MakeList();
    for (float side : {value.left, value.top, value.right, value.bottom}) list.Add(side);
    return list;
}

namespace {

Area* InRow(const Node& child) {
    Area* area = child.IsActive() && !child.IsDoomed() ? child.Get<Area>() : nullptr;
    return area && !area->free ? area : nullptr;
}

}   // namespace

std::vector<Area*> Arrangement::InRows() const {
    std::vector<Area*> areas;
    for (size_t index = 0; index < GetNode()->ChildCount(); ++index) {
        Area* area = InRow(*GetNode()->Child(index));
        if (!area) continue;
        area->isWide = wide;
        areas.push_back(area);
    }
    return areas;
}

Vec2 Arrangement::OwnSize(Vec2 around) {
    if (most.x > 0) around.x = std::min(around.x, most.x);
    if (most.y > 0) around.y = std::min(around.y, most.y);
    Vec2 size = SizeOf(InRows(), around - padding.Size());
    auto whole = [](float own, float sides, float least) { return own > 0 ? std::max(own + sides, least) : least; };
    return {whole(size.x, padding.Size().x, least.x), whole(size.y, padding.Size().y, least.y)};
}

void Arrangement::Place(const Box& room) {
    PlaceAll(InRows(), padding.Inside(room));
    for (size_t index = 0; index < GetNode()->ChildCount(); ++index) {
        Node& child = *GetNode()->Child(index);
        if (!InRow(child)) Area::LayNode(child, room);
    }
}

// Lines

struct Line::Lengths {
    std::vector<float> each;
    float sum = 0;       // with what stands between
    float breadth = 0;   // of the broadest
    bool fills = false;
};

Line::Lengths Line::Measure(const std::vector<Area*>& areas, Vec2 most) const {
    Lengths lengths;
    int open = 0;
    auto margins = [&](const Area& area) {
        return Vec2{area.left.value_or(0) + area.right.value_or(0), area.top.value_or(0) + area.bottom.value_or(0)};
    };
    auto measure = [&](Area& area, Vec2 room) {
        Vec2 size = Wish(area, room);
        if (size.*beside > 0) lengths.breadth = std::max(lengths.breadth, size.*beside + margins(area).*beside);
        return size.*along > 0 ? size.*along + margins(area).*along : 0;
    };
    for (Area* area : areas) {
        float length = lengths.each.emplace_back(measure(*area, most));
        lengths.sum += length;
        open += length <= 0;
    }
    if (areas.size() > 1) lengths.sum += spacing * static_cast<float>(areas.size() - 1);
    // Words give way where all of a row is longer than its room.
    for (size_t index = 0; along == &Vec2::x && open == 0 && index < areas.size(); ++index) {
        Vec2 room = {lengths.each[index] - (lengths.sum - most.x), most.y};
        if (most.x <= 0 || lengths.sum <= most.x || room.x <= 0 || !areas[index]->GetNode()->Get<Text>()) continue;
        lengths.sum -= lengths.each[index];
        lengths.each[index] = std::min(measure(*areas[index], room), room.x);
        lengths.sum += lengths.each[index];
    }
    if (open == 0) return lengths;
    // A text that is stretched is as high as its share of the width makes it.
    lengths.fills = true;
    Vec2 share = most;
    share.*along = std::max(most.*along - lengths.sum, 0.0f) / static_cast<float>(open);
    for (size_t index = 0; index < areas.size(); ++index) {
        if (lengths.each[index] > 0) continue;
        measure(*areas[index], share);
        lengths.each[index] = share.*along;
    }
    lengths.sum = std::max(lengths.sum, most.*along);
    return lengths;
}

Vec2 Line::SizeOf(const std::vector<Area*>& areas, Vec2 most) {
    Lengths lengths = Measure(areas, most);
    Vec2 size;
    size.*along = lengths.fills ? 0 : lengths.sum;
    size.*beside = lengths.breadth;
    return size;
}

void Line::PlaceAll(const std::vector<Area*>& areas, const Box& inside) {
    Lengths lengths = Measure(areas, inside.Size());
    bool isRow = along == &Vec2::x;
    float begin = BeginOf(inside.Size().*along - lengths.sum);
    for (size_t index = 0; index < areas.size(); ++index) {
        float end = begin + lengths.each[index];
        Box part = inside;
        if (isRow) {
            part.min.x = inside.min.x + begin;
            part.max.x = inside.min.x + end;
        } else {
            part.min.y = inside.max.y - end;
            part.max.y = inside.max.y - begin;
        }
        LayIn(*areas[index], part);
        begin = end + spacing;
    }
}

// Grids

Vec2 Grid::CellSize(const std::vector<Area*>& areas, Vec2 most) {
    Vec2 size = cell;
    if (!areas.empty() && (size.x <= 0 || size.y <= 0)) {
        Vec2 first = Wish(*areas[0], most);
        if (size.x <= 0) size.x = first.x;
        if (size.y <= 0) size.y = first.y;
    }
    if (size.x <= 0 && columns > 0) {
        size.x = (most.x - spacing.x * static_cast<float>(columns - 1)) / static_cast<float>(columns);
    }
    return size;
}

int Grid::ColumnCount(Vec2 size, Vec2 most) const {
    if (columns > 0) return columns;
    return std::max(static_cast<int>((most.x + spacing.x + 0.01f) / std::max(size.x + spacing.x, 1.0f)), 1);
}

Vec2 Grid::SizeOf(const std::vector<Area*>& areas, Vec2 most) {
    if (areas.empty()) return {};
    Vec2 size = CellSize(areas, most);
    int count = static_cast<int>(areas.size()), across = std::min(ColumnCount(size, most), count);
    int rows = (count + across - 1) / across;
    return (size + spacing) * Vec2{static_cast<float>(across), static_cast<float>(rows)} - spacing;
}

void Grid::PlaceAll(const std::vector<Area*>& areas, const Box& inside) {
    if (areas.empty()) return;
    Vec2 size = CellSize(areas, inside.Size()), whole = SizeOf(areas, inside.Size());
    size_t across = static_cast<size_t>(ColumnCount(size, inside.Size()));
    for (size_t index = 0; index < areas.size(); ++index) {
        size_t inRow = std::min(across, areas.size() - index / across * across);
        float rowWidth = (size.x + spacing.x) * static_cast<float>(inRow) - spacing.x;
        Vec2 step = (size + spacing) * Vec2{static_cast<float>(index % across), static_cast<float>(index / across)};
        float left = inside.min.x + BeginOf(inside.Size().x - rowWidth) + step.x;
        float top = inside.max.y - std::max(BeginOf(inside.Size().y - whole.y), 0.0f) - step.y;
        LayIn(*areas[index], {{left, top - size.y}, {left + size.x, top}});
    }
}

COMPONENT(Row)
COMPONENT(Column)
COMPONENT(Grid)

}   // namespace engine
