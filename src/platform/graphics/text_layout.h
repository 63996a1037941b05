#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/base/math.h"

namespace engine {

struct Glyph;

enum class Typeface : uint8_t { Display, Bold, Regular };   // titles and gold buttons; texts and numbers; long texts
enum class Align : uint8_t { Left, Middle, Right };
enum class VerticalAlign : uint8_t { Top, Middle, Bottom };

struct TextStyle {
    Typeface typeface = Typeface::Bold;
    float typeSize = 28;     // in units of the node
    float leastSize = 0;     // shrinks to this, first to stay on one line, then to stay in its room; 0: keeps its size
    float lineSpacing = 1;   // times the type's own
    bool wraps = true;
    Align align = Align::Middle;
    float outline = 0;   // width, in units of the node; at most an eighth of the type's size
    Color outlineColor = {0.039f, 0.055f, 0.102f, 1};

    bool capitals = false;   // titles and gold buttons
    bool plain = false;      // what players write: shown as it stands, without colours of its own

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
    int LineCount() const { return static_cast<int>(lines.size()); }
    // Where the caret stands before the character that begins at this byte: on the line that letters stand on, seen
    // from the upper left, y up.
    Vec2 CaretAt(size_t byte) const;

    // What a painter draws.
    struct Letter {
        const Glyph* glyph;
        Vec2 place;   // on its line, seen from the upper left, y up
        int color;    // of Colors, or -1: that of the whole text
    };
    const std::vector<Letter>& Letters() const { return letters; }
    const std::vector<Color>& Colors() const { return colors; }
    float Outline() const { return outline; }
    Color OutlineColor() const { return outlineColor; }

private:
    // A character, or the end of the text.
    struct Sign {
        size_t byte;
        char32_t letter;
        const Glyph* glyph;   // none for a line's end
        int color;
        Vec2 place;
    };
    struct Line {
        size_t begin, end;   // of the signs that are seen; blanks at its end are not
        float width;         // shares of the type's size
        bool splitsWord;     // at its end, where there was no better place
    };

    void ReadSigns(std::string_view text, const TextStyle& style);
    std::vector<Line> Break(float width) const;   // shares of the type's size; 0: at line ends alone
    void Fit(const TextStyle& style, Vec2 room);
    void Place(const TextStyle& style, float width);

    std::vector<Sign> signs;
    std::vector<Line> lines;
    std::vector<Letter> letters;
    std::vector<Color> colors;
    Vec2 size;
    float typeSize = 0, outline = 0;
    Color outlineColor;
};

}   // namespace engine
