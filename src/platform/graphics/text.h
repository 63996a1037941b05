#pragma once

#include "platform/graphics/text_layout.h"
#include "platform/graphics/visual.h"

namespace engine {

// Text in the world or on a canvas. The string and style can be changed at any time.
class Text : public Visual, public TextStyle {
public:
    std::string text;
    VerticalAlign vertical = VerticalAlign::Middle;   // within its rect

    // Recomputed if the string, style or size has changed.
    const TextLayout& GetTextLayout() const;

    Rect Bounds() const override;
    void Paint(Painter& painter) override;

private:
    struct LayoutInputs {   // what the cached layout was built from
        std::string text;
        TextStyle style;
        Vec2 maxSize;
    };
    mutable LayoutInputs layoutInputs;
    mutable TextLayout layout;

    PROPERTIES(Visual, text, typeface, fontSize, minFontSize, lineSpacing, wraps, align, vertical, outline,
               outlineColor, capitals, plain)
};

}   // namespace engine
