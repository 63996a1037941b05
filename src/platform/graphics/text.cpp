/*
 * Draws a string through a cached TextLayout. Both Bounds and Paint go through GetTextLayout,
 * which compares the current string, style and size with those of the last layout, so callers can
 * change the public fields without notifying anyone.
 */
#include "platform/graphics/text.h"

#include "platform/graphics/painter.h"

namespace engine {

const TextLayout& Text::GetTextLayout() const {
    if (text != layoutInputs.text || static_cast<const TextStyle&>(*this) != layoutInputs.style ||
        Size() != layoutInputs.maxSize) {
        layoutInputs = {text, *this, Size()};
        layout = TextLayout(text, *this, Size());
    }
    return layout;
}

Rect Text::Bounds() const {
    Vec2 size = GetTextLayout().Size();
    Rect area = LocalRect();
    // With an empty rect, align the text to the node's origin.
    if (area.Size().x <= 0) area.min.x = -size.x * static_cast<float>(align) / 2;
    if (area.Size().y <= 0) area.max.y = size.y * (1 - static_cast<float>(vertical) / 2);
    else area.max.y -= (area.Size().y - size.y) * static_cast<float>(vertical) / 2;
    // Keeps the rect's full width, because the layout has aligned its lines within that. Longer
    // text widens it.
    float width = std::max(area.max.x - area.min.x, size.x);
    return {{area.min.x, area.max.y - size.y}, {area.min.x + width, area.max.y}};
}

void Text::Paint(Painter& painter) {
    if (text.empty()) return;
    Rect box = Bounds();
    // Glyph positions count from the top left with y up, hence max.y.
    painter.DrawText(GetTextLayout(), {box.min.x, box.max.y});
}

COMPONENT(Text)

}   // namespace engine
