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
    const TextLayout& Layout() const;

    Box Bounds() const override;
    void Paint(Painter& painter) override;

private:
    struct Laid {   // what the cached layout was built from
        std::string text;
        TextStyle style;
        Vec2 room;
    };
    mutable Laid laid;
    mutable TextLayout layout;

    AUTHORED(Visual, text, typeface, typeSize, leastSize, lineSpacing, wraps, align, vertical, outline, outlineColor,
             capitals, plain)
};

}   // namespace engine
