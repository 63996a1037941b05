#pragma once

#include "platform/graphics/text_layout.h"
#include "platform/graphics/visual.h"

namespace engine {

// A text in the world or on the canvas. What it looks like can be changed at any time.
class Text : public Visual, public TextStyle {
public:
    std::string text;
    VerticalAlign vertical = VerticalAlign::Middle;   // within its room

    // Broken into lines as it stands now.
    const TextLayout& Layout() const;

    Box Bounds() const override;
    void Paint(Painter& painter) override;

private:
    struct Laid {   // what the layout was made from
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
