#include "platform/graphics/text.h"

#include "platform/graphics/painter.h"

namespace engine {

const TextLayout& Text::Layout() const {
    if (text != laid.text || static_cast<const TextStyle&>(*this) != laid.style || Size() != laid.room) {
        laid = {text, *this, Size()};
        layout = TextLayout(text, *this, Size());
    }
    return layout;
}

Box Text::Bounds() const {
    Vec2 size = Layout().Size();
    Box room = Room();
    // Without a room the text begins, ends or has its middle at the node.
    if (room.Size().x <= 0) room.min.x = -size.x * static_cast<float>(align) / 2;
    if (room.Size().y <= 0) room.max.y = size.y * (1 - static_cast<float>(vertical) / 2);
    else room.max.y -= (room.Size().y - size.y) * static_cast<float>(vertical) / 2;
    float width = std::max(room.max.x - room.min.x, size.x);
    return {{room.min.x, room.max.y - size.y}, {room.min.x + width, room.max.y}};
}

void Text::Paint(Painter& painter) {
    if (text.empty()) return;
    Box box = Bounds();
    painter.DrawText(Layout(), {box.min.x, box.max.y});
}

COMPONENT(Text)

}   // namespace engine
