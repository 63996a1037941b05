#include "platform/ui/layout_group.h"

#include "platform/graphics/text.h"

namespace engine {

void ReadValue(const Json& from, Padding& value, Reader& reader) {
    float sides[4]{};
    if (from.IsNumber()) {
        std::fill_n(sides, 4, static_cast<float>(from.AsNumber()));
    } else if (from.IsArray() && (from.Size() == 2 || from.Size() == 4)) {
        for (size_t side = 0; side < 4; ++side) {
            sides[side] = static_cast<float>(from[side % from.Size()].AsNumber());
        }
    } else return reader.Error("should be " + Description<Padding>::Text());
    value = {sides[0], sides[1], sides[2], sides[3]};
}

Json WriteValue(const Padding& value) {
    Json list = Json::MakeArray();
    for (float side : {value.left, value.top, value.right, value.bottom}) list.Add(side);
    return list;
}

namespace {

Layout* ManagedLayout(const Node& child) {
    Layout* layout = child.IsActive() && !child.IsPendingDestroy() ? child.Get<Layout>() : nullptr;
    return layout && !layout->floating ? layout : nullptr;
}

}   // namespace

std::vector<Layout*> LayoutGroup::ManagedChildren() const {
    std::vector<Layout*> children;
    for (size_t index = 0; index < GetNode()->ChildCount(); ++index) {
        Layout* layout = ManagedLayout(*GetNode()->Child(index));
        if (!layout) continue;
        layout->stretchedByGroup = fillWidth;
        children.push_back(layout);
    }
    return children;
}

Vec2 LayoutGroup::ContentSize(Vec2 parentSize) {
    if (maxSize.x > 0) parentSize.x = std::min(parentSize.x, maxSize.x);
    if (maxSize.y > 0) parentSize.y = std::min(parentSize.y, maxSize.y);
    Vec2 size = MeasureChildren(ManagedChildren(), parentSize - padding.Size());
    auto padded = [](float content, float sides, float minimum) {
        return content > 0 ? std::max(content + sides, minimum) : minimum;
    };
    return {padded(size.x, padding.Size().x, minSize.x), padded(size.y, padding.Size().y, minSize.y)};
}

void LayoutGroup::Arrange(const Rect& rect) {
    ArrangeChildren(ManagedChildren(), padding.Inset(rect));
    for (size_t index = 0; index < GetNode()->ChildCount(); ++index) {
        Node& child = *GetNode()->Child(index);
        if (!ManagedLayout(child)) Layout::ArrangeNode(child, rect);
    }
}

// Row and Column

struct LinearLayoutGroup::Lengths {
    std::vector<float> each;
    float sum = 0;       // including spacing
    float breadth = 0;   // largest cross-axis size
    bool fills = false;
};

LinearLayoutGroup::Lengths LinearLayoutGroup::Measure(const std::vector<Layout*>& children, Vec2 available) const {
    Lengths lengths;
    int flexibleCount = 0;
    auto margins = [&](const Layout& layout) {
        return Vec2{layout.left.value_or(0) + layout.right.value_or(0),
                    layout.top.value_or(0) + layout.bottom.value_or(0)};
    };
    auto measure = [&](Layout& layout, Vec2 limit) {
        Vec2 size = PreferredSize(layout, limit);
        if (size.*crossAxis > 0)
            lengths.breadth = std::max(lengths.breadth, size.*crossAxis + margins(layout).*crossAxis);
        return size.*mainAxis > 0 ? size.*mainAxis + margins(layout).*mainAxis : 0;
    };
    for (Layout* layout : children) {
        float length = lengths.each.emplace_back(measure(*layout, available));
        lengths.sum += length;
        flexibleCount += length <= 0;
    }
    if (children.size() > 1) lengths.sum += spacing * static_cast<float>(children.size() - 1);
    // If a row overflows, shrink its text children.
    for (size_t index = 0; mainAxis == &Vec2::x && flexibleCount == 0 && index < children.size(); ++index) {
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
    flexibleSize.*mainAxis = std::max(available.*mainAxis - lengths.sum, 0.0f) / static_cast<float>(flexibleCount);
    for (size_t index = 0; index < children.size(); ++index) {
        if (lengths.each[index] > 0) continue;
        measure(*children[index], flexibleSize);
        lengths.each[index] = flexibleSize.*mainAxis;
    }
    lengths.sum = std::max(lengths.sum, available.*mainAxis);
    return lengths;
}

Vec2 LinearLayoutGroup::MeasureChildren(const std::vector<Layout*>& children, Vec2 available) {
    Lengths lengths = Measure(children, available);
    Vec2 size;
    size.*mainAxis = lengths.fills ? 0 : lengths.sum;
    size.*crossAxis = lengths.breadth;
    return size;
}

void LinearLayoutGroup::ArrangeChildren(const std::vector<Layout*>& children, const Rect& inside) {
    Lengths lengths = Measure(children, inside.Size());
    bool isRow = mainAxis == &Vec2::x;
    float begin = AlignOffset(inside.Size().*mainAxis - lengths.sum);
    for (size_t index = 0; index < children.size(); ++index) {
        float end = begin + lengths.each[index];
        Rect slot = inside;
        if (isRow) {
            slot.min.x = inside.min.x + begin;
            slot.max.x = inside.min.x + end;
        } else {
            slot.min.y = inside.max.y - end;
            slot.max.y = inside.max.y - begin;
        }
        ArrangeChild(*children[index], slot);
        begin = end + spacing;
    }
}

// Grid

Vec2 Grid::CellSize(const std::vector<Layout*>& children, Vec2 available) {
    Vec2 size = cellSize;
    if (!children.empty() && (size.x <= 0 || size.y <= 0)) {
        Vec2 first = PreferredSize(*children[0], available);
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
    return std::max(static_cast<int>((available.x + spacing.x + 0.01f) / std::max(size.x + spacing.x, 1.0f)), 1);
}

Vec2 Grid::MeasureChildren(const std::vector<Layout*>& children, Vec2 available) {
    if (children.empty()) return {};
    Vec2 size = CellSize(children, available);
    int count = static_cast<int>(children.size()), columnCount = std::min(ColumnCount(size, available), count);
    int rows = (count + columnCount - 1) / columnCount;
    return (size + spacing) * Vec2{static_cast<float>(columnCount), static_cast<float>(rows)} - spacing;
}

void Grid::ArrangeChildren(const std::vector<Layout*>& children, const Rect& inside) {
    if (children.empty()) return;
    Vec2 size = CellSize(children, inside.Size()), total = MeasureChildren(children, inside.Size());
    size_t columnCount = static_cast<size_t>(ColumnCount(size, inside.Size()));
    for (size_t index = 0; index < children.size(); ++index) {
        size_t inRow = std::min(columnCount, children.size() - index / columnCount * columnCount);
        float rowWidth = (size.x + spacing.x) * static_cast<float>(inRow) - spacing.x;
        Vec2 step =
            (size + spacing) * Vec2{static_cast<float>(index % columnCount), static_cast<float>(index / columnCount)};
        float left = inside.min.x + AlignOffset(inside.Size().x - rowWidth) + step.x;
        float top = inside.max.y - std::max(AlignOffset(inside.Size().y - total.y), 0.0f) - step.y;
        ArrangeChild(*children[index], {{left, top - size.y}, {left + size.x, top}});
    }
}

COMPONENT(Row)
COMPONENT(Column)
COMPONENT(Grid)

}   // namespace engine
