#include "platform/graphics/text_layout.h"

TextLayout::TextLayout(std::string_view text, const TextStyle& style, Vec2) : typeSize(style.typeSize), lineCount(1) {
    size = {static_cast<float>(text.size()) * typeSize * 0.55f, typeSize * 1.3f};
}

Vec2 TextLayout::CaretAt(size_t byte) const { return {static_cast<float>(byte) * typeSize * 0.55f, -typeSize}; }
