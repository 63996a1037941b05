#include "platform/ui/list.h"

#include "platform/ui/scroll_view.h"

namespace engine {

void List::OnCreate() { view = GetNode()->GetInParents<ScrollView>(); }

void List::SetCount(int newCount) {
    count = std::max(newCount, 0);
    if (IsActiveAndEnabled()) OnEnable();
}

void List::Append(int rows) {
    count += std::max(rows, 0);
    if (!IsActiveAndEnabled()) return;
    Measure();
    LateUpdate();
}

void List::RemoveFirst(int rows) {
    rows = std::clamp(rows, 0, count);
    count -= rows;
    if (rows == 0 || !IsActiveAndEnabled()) return;
    const float removed = lineOffsets[static_cast<size_t>(rows / columns)];
    Measure();
    for (VisibleRow& visible : visibleRows) {
        visible.index -= rows;
        if (visible.index >= 0) PositionRow(*visible.node, visible.index);
    }
    if (view) view->Shift(-removed);
    LateUpdate();
}

// Rows can only be measured while the list is active.
void List::OnEnable() {
    Measure();
    Refill();
}

void List::Refill() {
    for (const VisibleRow& visible : std::exchange(visibleRows, {})) spareRows.push_back(visible.node);
    LateUpdate();
}

// Computes the line offsets and the total height.
void List::Measure() {
    if (rowSize == Vec2{} && count > 0) {
        Node* first = AcquireRow();
        if (!first) return;
        spareRows.push_back(first);
        rowSize = first->Get<Layout>()->Size();
    }
    lineOffsets.assign(1, 0);
    for (int index = 0; index < count; index += columns)
        lineOffsets.push_back(lineOffsets.back() + RowHeight(index) + spacing.y);
    if (Layout* layout = GetNode()->Get<Layout>()) {
        layout->height = std::max(lineOffsets.back() - spacing.y, 1.0f);
        layout->UpdateLayout();
    }
}

Node* List::AcquireRow() {
    if (!spareRows.empty()) {
        Node* recycled = spareRows.back();
        spareRows.pop_back();
        return recycled;
    }
    Node* instance = Instantiate(row, GetNode());
    if (instance && instance->Get<Layout>()) return instance;
    LogError(GetNode()->name + ": the row prefab \"" + row + "\" is missing or has no Layout");
    return nullptr;
}

void List::PositionRow(Node& node, int index) {
    Layout& layout = *node.Get<Layout>();
    size_t line = static_cast<size_t>(index / columns);
    layout.top = lineOffsets[line];
    if (columns == 1 && layout.width <= 0 && !layout.left && !layout.right) layout.left = layout.right = 0;
    if (rowHeight) layout.height = lineOffsets[line + 1] - lineOffsets[line] - spacing.y;
    if (columns > 1) {
        float totalWidth = (rowSize.x + spacing.x) * static_cast<float>(columns) - spacing.x;
        float width = GetNode()->Get<Layout>()->Size().x;
        layout.left = (width - totalWidth) / 2 + (rowSize.x + spacing.x) * static_cast<float>(index % columns);
    }
    node.SetActive(true);
}

List::Range List::VisibleRange() const {
    if (!view || lineOffsets.empty()) return {};
    float from = view->Offset(), to = from + view->ViewportLength();
    auto line = [&](float offset) {
        auto next = std::upper_bound(lineOffsets.begin(), lineOffsets.end(), offset);
        return static_cast<int>(std::max(next - lineOffsets.begin() - 1, ptrdiff_t{0}));
    };
    int first = std::clamp(line(from) * columns, 0, count), last = std::clamp((line(to) + 1) * columns, first, count);
    return {first, last};
}

// Recycles rows that scrolled out of view for those that scrolled in.
void List::LateUpdate() {
    const Range range = VisibleRange();
    std::erase_if(visibleRows, [&](const VisibleRow& visible) {
        if (visible.index >= range.begin && visible.index < range.end) return false;
        spareRows.push_back(visible.node);
        return true;
    });
    for (int index = range.begin; index < range.end; ++index) {
        if (RowAt(index)) continue;
        Node* node = AcquireRow();
        if (!node) return;
        visibleRows.push_back({index, node});
        PositionRow(*node, index);
        if (fillRow) fillRow(*node, index);
    }
    for (Node* node : spareRows) node->SetActive(false);
}

Node* List::RowAt(int index) const {
    auto found = std::find_if(visibleRows.begin(), visibleRows.end(),
                              [&](const VisibleRow& visible) { return visible.index == index; });
    return found == visibleRows.end() ? nullptr : found->node;
}

void List::ScrollToRow(int index, Alignment alignment, bool instant) {
    if (!view || index < 0 || index >= count) return;
    size_t line = static_cast<size_t>(index / columns);
    if (line + 1 >= lineOffsets.size()) return;   // not measured while inactive
    float atStart = lineOffsets[line], atEnd = lineOffsets[line + 1] - spacing.y - view->ViewportLength();
    view->ScrollTo(Lerp(atStart, atEnd, static_cast<float>(alignment) / 2),
                   instant ? ScrollView::ScrollMode::Instant : ScrollView::ScrollMode::Smooth);
}

COMPONENT(List)

}   // namespace engine
