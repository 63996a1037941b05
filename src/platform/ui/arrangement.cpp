/*
 * Sizes a node to fit its children and places them in a row, column or grid. Area asks for OwnSize
 * while measuring and calls Place once the rect is settled; each gathers the participating
 * children again and passes them, less the padding, to SizeOf or PlaceAll. Those measure children
 * with Wish and position them with LayIn, which continues the walk down the tree. A size of 0 on
 * an axis means "fills what it is given" throughout.
 */
#include "platform/ui/arrangement.h"

#include "platform/graphics/text.h"

namespace engine {

// Two numbers repeat across the sides: [10, 4] gives left 10, top 4, right 10, bottom 4. Any other
// shape reports a fault and leaves `value` as it was.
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

// Null for children the group skips: inactive, doomed, marked free or without an Area.
Area* ManagedLayout(const Node& child) {
    Area* layout = child.IsActive() && !child.IsDoomed() ? child.Get<Area>() : nullptr;
    return layout && !layout->free ? layout : nullptr;
}

}   // namespace

std::vector<Area*> Arrangement::InRows() const {
    std::vector<Area*> children;
    for (size_t index = 0; index < GetNode()->ChildCount(); ++index) {
        Area* layout = ManagedLayout(*GetNode()->Child(index));
        if (!layout) continue;
        // Must be set before the child is measured, because Area::FillsWidth reads it.
        layout->isWide = wide;
        children.push_back(layout);
    }
    return children;
}

// `most` limits the space offered to the children, while `least` raises the result. An axis with
// no content gets no padding, so with `least` at 0 it stays 0 and Area stretches it.
Vec2 Arrangement::OwnSize(Vec2 parentSize) {
    if (most.x > 0) parentSize.x = std::min(parentSize.x, most.x);
    if (most.y > 0) parentSize.y = std::min(parentSize.y, most.y);
    Vec2 size = SizeOf(InRows(), parentSize - padding.Size());
    auto padded = [](float content, float sides, float minimum) {
        return content > 0 ? std::max(content + sides, minimum) : minimum;
    };
    return {padded(size.x, padding.Size().x, least.x), padded(size.y, padding.Size().y, least.y)};
}

void Arrangement::Place(const Box& rect) {
    PlaceAll(InRows(), padding.Inside(rect));
    for (size_t index = 0; index < GetNode()->ChildCount(); ++index) {
        Node& child = *GetNode()->Child(index);
        // Children outside the arrangement are anchored to the whole rect, ignoring the padding.
        if (!ManagedLayout(child)) Area::LayNode(child, rect);
    }
}

// Row and Column

struct Line::Lengths {
    // One length per child, in order and including its margins; 0 marks a flexible child until the
    // space is shared out.
    std::vector<float> each;
    float sum = 0;       // including spacing
    float breadth = 0;   // largest cross-axis size
    bool fills = false;
};

Line::Lengths Line::Measure(const std::vector<Area*>& children, Vec2 available) const {
    Lengths lengths;
    int flexibleCount = 0;
    auto margins = [&](const Area& layout) {
        return Vec2{layout.left.value_or(0) + layout.right.value_or(0),
                    layout.top.value_or(0) + layout.bottom.value_or(0)};
    };
    auto measure = [&](Area& layout, Vec2 limit) {
        Vec2 size = Wish(layout, limit);
        // Measuring also widens the breadth, so repeated calls keep the largest value seen.
        // Children that fill the cross axis report 0 and don't count.
        if (size.*beside > 0) lengths.breadth = std::max(lengths.breadth, size.*beside + margins(layout).*beside);
        return size.*along > 0 ? size.*along + margins(layout).*along : 0;
    };
    for (Area* layout : children) {
        float length = lengths.each.emplace_back(measure(*layout, available));
        lengths.sum += length;
        flexibleCount += length <= 0;
    }
    if (children.size() > 1) lengths.sum += spacing * static_cast<float>(children.size() - 1);
    // If a row overflows, shrink its text children.
    for (size_t index = 0; along == &Vec2::x && flexibleCount == 0 && index < children.size(); ++index) {
        // The child's length less the overflow: lengths 250 and 100 in a width of 300 leave the
        // first a limit of 200. Earlier texts give way first, and later ones shrink only if the
        // row is still too long.
        Vec2 limit = {lengths.each[index] - (lengths.sum - available.x), available.y};
        if (available.x <= 0 || lengths.sum <= available.x || limit.x <= 0 || !children[index]->GetNode()->Get<Text>())
            continue;
        lengths.sum -= lengths.each[index];
        lengths.each[index] = std::min(measure(*children[index], limit), limit.x);
        lengths.sum += lengths.each[index];
    }
    if (flexibleCount == 0) return lengths;
    // Measure flexible children again at their final length: a text's height depends on its width.
    lengths.fills = true;
    Vec2 flexibleSize = available;
    // With 300 available, 120 taken and two flexible children, each gets 90.
    flexibleSize.*along = std::max(available.*along - lengths.sum, 0.0f) / static_cast<float>(flexibleCount);
    for (size_t index = 0; index < children.size(); ++index) {
        if (lengths.each[index] > 0) continue;
        // Called only for the breadth it records; the length is already decided.
        measure(*children[index], flexibleSize);
        lengths.each[index] = flexibleSize.*along;
    }
    lengths.sum = std::max(lengths.sum, available.*along);
    return lengths;
}

Vec2 Line::SizeOf(const std::vector<Area*>& children, Vec2 available) {
    Lengths lengths = Measure(children, available);
    Vec2 size;
    size.*along = lengths.fills ? 0 : lengths.sum;
    size.*beside = lengths.breadth;
    return size;
}

void Line::PlaceAll(const std::vector<Area*>& children, const Box& inside) {
    Lengths lengths = Measure(children, inside.Size());
    bool isRow = along == &Vec2::x;
    // Negative when the children overflow: with Middle, 40 too many start at -20 and stick out
    // equally at both ends.
    float begin = BeginOf(inside.Size().*along - lengths.sum);
    for (size_t index = 0; index < children.size(); ++index) {
        float end = begin + lengths.each[index];
        Box slot = inside;
        if (isRow) {
            slot.min.x = inside.min.x + begin;
            slot.max.x = inside.min.x + end;
        } else {
            // y points up, so a column is counted down from the top edge.
            slot.min.y = inside.max.y - end;
            slot.max.y = inside.max.y - begin;
        }
        LayIn(*children[index], slot);
        begin = end + spacing;
    }
}

// Grid

Vec2 Grid::CellSize(const std::vector<Area*>& children, Vec2 available) {
    Vec2 size = cell;
    if (!children.empty() && (size.x <= 0 || size.y <= 0)) {
        // The first child stands for all of them on an axis without a cell size.
        Vec2 first = Wish(*children[0], available);
        if (size.x <= 0) size.x = first.x;
        if (size.y <= 0) size.y = first.y;
    }
    if (size.x <= 0 && columns > 0) {
        size.x = (available.x - spacing.x * static_cast<float>(columns - 1)) / static_cast<float>(columns);
    }
    return size;
}

int Grid::ColumnCount(Vec2 size, Vec2 available) const {
    if (columns > 0) return columns;
    // n cells have n - 1 gaps, hence the added spacing: 320 wide with cells of 100 and gaps of 10
    // gives 330 / 110 = 3. The 0.01 keeps rounding from losing an exact fit.
    return std::max(static_cast<int>((available.x + spacing.x + 0.01f) / std::max(size.x + spacing.x, 1.0f)), 1);
}

Vec2 Grid::SizeOf(const std::vector<Area*>& children, Vec2 available) {
    if (children.empty()) return {};
    Vec2 size = CellSize(children, available);
    int count = static_cast<int>(children.size()), columnCount = std::min(ColumnCount(size, available), count);
    // Rounds up: 7 children in 3 columns take 3 rows. The early return for no children keeps the
    // divisor above 0.
    int rows = (count + columnCount - 1) / columnCount;
    return (size + spacing) * Vec2{static_cast<float>(columnCount), static_cast<float>(rows)} - spacing;
}

void Grid::PlaceAll(const std::vector<Area*>& children, const Box& inside) {
    if (children.empty()) return;
    Vec2 size = CellSize(children, inside.Size()), total = SizeOf(children, inside.Size());
    size_t columnCount = static_cast<size_t>(ColumnCount(size, inside.Size()));
    for (size_t index = 0; index < children.size(); ++index) {
        // The last row may be shorter and is aligned by its own width: of 7 children in 3 columns,
        // the last has a row of 1.
        size_t inRow = std::min(columnCount, children.size() - index / columnCount * columnCount);
        float rowWidth = (size.x + spacing.x) * static_cast<float>(inRow) - spacing.x;
        Vec2 step =
            (size + spacing) * Vec2{static_cast<float>(index % columnCount), static_cast<float>(index / columnCount)};
        float left = inside.min.x + BeginOf(inside.Size().x - rowWidth) + step.x;
        // Clamped so that a grid that is too tall starts at the top and overflows only downwards.
        float top = inside.max.y - std::max(BeginOf(inside.Size().y - total.y), 0.0f) - step.y;
        LayIn(*children[index], {{left, top - size.y}, {left + size.x, top}});
    }
}

COMPONENT(Row)
COMPONENT(Column)
COMPONENT(Grid)

}   // namespace engine
