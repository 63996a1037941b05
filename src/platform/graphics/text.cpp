#include "platform/graphics/text.h"

#include "platform/graphics/painter.h"

const TextLayout& Text::Layout() const {
    Laid now{text, *this, Size()};
    if (now != laid) {
        layout = TextLayout(text, *this, Size());
        laid = std::move(now);
    }
    return layout;
}

Box Text::Bounds() const { return Room(); }
void Text::Paint(Painter&) {}

COMPONENT(Text)
