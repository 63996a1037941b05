#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/math.h"

enum class Typeface : uint8_t { Display, Bold, Regular };   // titles and gold buttons; texts and numbers; long texts
enum class Align : uint8_t { Left, Middle, Right };
enum class VerticalAlign : uint8_t { Top, Middle, Bottom };

struct TextStyle {
    Typeface typeface = Typeface::Bold;
    float typeSize = 28;     // in units of the node
    float leastSize = 0;     // shrinks to this before it breaks its room; 0: keeps its size
    float lineSpacing = 1;   // times the type's own
    bool wraps = true;
    Align align = Align::Middle;
    float outline = 0;   // width
    Color outlineColor = {0.039f, 0.055f, 0.102f, 1};

    bool operator==(const TextStyle&) const = default;
};

// A text broken into lines and measured. Spans can have colours of their own: "need <#FFC83D>250</> more".
class TextLayout {
public:
    TextLayout() = default;
    // A room of 0 has no limits.
    TextLayout(std::string_view text, const TextStyle& style, Vec2 room = {});

    Vec2 Size() const { return size; }
    float TypeSize() const { return typeSize; }   // after shrinking
    int LineCount() const { return lineCount; }
    // Where the caret stands before the character that begins at this byte; seen from the upper left, y up.
    Vec2 CaretAt(size_t byte) const;

private:
    friend class Painter;
    Vec2 size;
    float typeSize = 0;
    int lineCount = 0;
};
