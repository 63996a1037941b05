#include "platform/ui/list.h"

#include "platform/ui/scroll_view.h"

namespace engine {

void List::Created() { view = GetNode()->GetAbove<ScrollView>(); }

void List::Show(int newCount) {
    count = std::max(newCount, 0);
    if (IsLive()) Enabled();
}

// Rows can only be measured while the list is active.
void List::Enabled() {
    Measure();
    Refill();
}

void List::Refill() {
    for (const Shown& visible : std::exchange(shown, {})) spare.push_back(visible.node);
    LateFrame();
}

// Computes the line offsets and the total height.
void List::Measure() {
    if (rowSize == Vec2{} && count > 0) {
        Node* first = TakeSpare();
        if (!first) return;
        spare.push_back(first);
        rowSize = first->Get<Area>()->Size();
    }
    begins.assign(1, 0);
    for (int index = 0; index < count; index += columns) begins.push_back(begins.back() + LengthOf(index) + spacing.y);
    if (Area* layout = GetNode()->Get<Area>()) {
        layout->height = std::max(begins.back() - spacing.y, 1.0f);
        layout->Lay();
    }
}

Node* List::TakeSpare() {
    if (!spare.empty()) {
        Node* recycled = spare.back();
        spare.pop_back();
        return recycled;
    }
    Node* instance = Copy(row, GetNode());
    if (instance && instance->Get<Area>()) return instance;
    LogFault(GetNode()->name + ": the row prefab \"" + row + "\" is missing or has no Layout");
    return nullptr;
}

void List::Place(Node& node, int index) {
    Area& layout = *node.Get<Area>();
    size_t line = static_cast<size_t>(index / columns);
    layout.top = begins[line];
    if (columns == 1 && layout.width <= 0 && !layout.left && !layout.right) layout.left = layout.right = 0;
    if (lengthOf) layout.height = begins[line + 1] - begins[line] - spacing.y;
    if (columns > 1) {
        float totalWidth = (rowSize.x + spacing.x) * static_cast<float>(columns) - spacing.x;
        float width = GetNode()->Get<Area>()->Size().x;
        layout.left = (width - totalWidth) / 2 + (rowSize.x + spacing.x) * static_cast<float>(index % columns);
    }
    node.SetActive(true);
}

// Recycles rows that scrolled out of view for those that scrolled in.
void List::LateFrame() {
    if (!view || begins.empty()) return;
    float from = view->Offset(), to = from + view->Length();
    auto line = [&](float offset) {
        auto next = std::upper_bound(begins.begin(), begins.end(), offset);
        return static_cast<int>(std::max(next - begins.begin() - 1, ptrdiff_t{0}));
    };
    int first = std::clamp(line(from) * columns, 0, count), last = std::clamp((line(to) + 1) * columns, first, count);
    std::erase_if(shown, [&](const Shown& visible) {
        if (visible.index >= first && visible.index < last) return false;
        spare.push_back(visible.node);
        return true;
    });
    for (int index = first; index < last; ++index) {
        if (RowAt(index)) continue;
        Node* node = TakeSpare();
        if (!node) return;
        shown.push_back({index, node});
        Place(*node, index);
        if (fill) fill(*node, index);
    }
    for (Node* node : spare) node->SetActive(false);
}

Node* List::RowAt(int index) const {
    auto found = std::find_if(shown.begin(), shown.end(), [&](const Shown& visible) { return visible.index == index; });
    return found == shown.end() ? nullptr : found->node;
}

void List::ScrollToRow(int index, bool instant) {
    if (!view || index < 0 || index >= count) return;
    size_t line = static_cast<size_t>(index / columns);
    float center = (begins[line] + begins[line + 1] - spacing.y) / 2;
    view->ScrollTo(center - view->Length() / 2, instant ? ScrollView::Go::AtOnce : ScrollView::Go::Smoothly);
}

COMPONENT(List)

}   // namespace engine
