#include "platform/ui/list.h"

#include "platform/ui/scroll_view.h"

namespace engine {

void List::Created() { view = GetNode()->GetAbove<ScrollView>(); }

void List::Show(int newCount) {
    count = std::max(newCount, 0);
    if (IsLive()) Enabled();
}

// Rows have a size only where they can be seen.
void List::Enabled() {
    Measure();
    Refill();
}

void List::Refill() {
    for (const Shown& place : std::exchange(shown, {})) spare.push_back(place.node);
    LateFrame();
}

// Where each line begins.
void List::Measure() {
    if (rowSize == Vec2{} && count > 0) {
        Node* first = TakeSpare();
        if (!first) return;
        spare.push_back(first);
        rowSize = first->Get<Area>()->Size();
    }
    begins.assign(1, 0);
    for (int index = 0; index < count; index += columns) begins.push_back(begins.back() + LengthOf(index) + spacing.y);
    if (Area* area = GetNode()->Get<Area>()) {
        area->height = std::max(begins.back() - spacing.y, 1.0f);
        area->Lay();
    }
}

Node* List::TakeSpare() {
    if (!spare.empty()) {
        Node* taken = spare.back();
        spare.pop_back();
        return taken;
    }
    Node* made = Copy(row, GetNode());
    if (made && made->Get<Area>()) return made;
    LogFault(GetNode()->name + ": a list needs a row with an Area, \"" + row + "\"");
    return nullptr;
}

void List::Place(Node& node, int index) {
    Area& area = *node.Get<Area>();
    size_t line = static_cast<size_t>(index / columns);
    area.top = begins[line];
    if (columns == 1 && area.width <= 0 && !area.left && !area.right) area.left = area.right = 0;
    if (lengthOf) area.height = begins[line + 1] - begins[line] - spacing.y;
    if (columns > 1) {
        float whole = (rowSize.x + spacing.x) * static_cast<float>(columns) - spacing.x;
        float width = GetNode()->Get<Area>()->Size().x;
        area.left = (width - whole) / 2 + (rowSize.x + spacing.x) * static_cast<float>(index % columns);
    }
    node.SetActive(true);
}

// Rows that have left the view go on as others that have come into it.
void List::LateFrame() {
    if (!view || begins.empty()) return;
    float from = view->Offset(), to = from + view->Length();
    auto line = [&](float offset) {
        auto next = std::upper_bound(begins.begin(), begins.end(), offset);
        return static_cast<int>(std::max(next - begins.begin() - 1, ptrdiff_t{0}));
    };
    int first = std::clamp(line(from) * columns, 0, count), last = std::clamp((line(to) + 1) * columns, first, count);
    std::erase_if(shown, [&](const Shown& place) {
        if (place.index >= first && place.index < last) return false;
        spare.push_back(place.node);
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
    auto found = std::find_if(shown.begin(), shown.end(), [&](const Shown& place) { return place.index == index; });
    return found == shown.end() ? nullptr : found->node;
}

void List::ScrollToRow(int index, bool atOnce) {
    if (!view || index < 0 || index >= count) return;
    size_t line = static_cast<size_t>(index / columns);
    float middle = (begins[line] + begins[line + 1] - spacing.y) / 2;
    view->ScrollTo(middle - view->Length() / 2, atOnce ? ScrollView::Go::AtOnce : ScrollView::Go::Smoothly);
}

COMPONENT(List)

}   // namespace engine
