#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/base/math.h"
#include "platform/base/settings.h"

namespace engine {

struct Glyph;

enum class Typeface : uint8_t { Display, Bold, Regular };   // indexes EngineSettings::typefaces
enum class Align : uint8_t { Left, Center, Right };
enum class VerticalAlign : uint8_t { Top, Middle, Bottom };

struct TextStyle {
    Typeface typeface = Typeface::Bold;
    float fontSize = 28;     // local units
    float minFontSize = 0;   // shrink limit, first to stay on one line, then to fit the rect; 0: never shrinks
    float lineSpacing = 1;   // multiplies the default line height
    bool wraps = true;
    Align align = Align::Center;
    float outline = 0;   // width in local units; at most 1/8 of the font size
    Color outlineColor = GetEngineSettings().skin.textOutline;

    bool capitals = false;   // upper case
    bool plain = false;      // ignores colour tags; for text written by players

    bool operator==(const TextStyle&) const = default;
};

// Text broken into lines and measured. Supports colour tags: "need <#FFC83D>250</> more".
class TextLayout {
public:
    TextLayout() = default;
    // A 0 in maxSize leaves that axis unlimited.
    TextLayout(std::string_view text, const TextStyle& style, Vec2 maxSize = {});

    Vec2 Size() const { return size; }
    float FontSize() const { return fontSize; }   // after shrinking
    int LineCount() const { return static_cast<int>(lines.size()); }
    // Caret position before the character that starts at this byte: on the baseline, relative to the top left, y up.
    Vec2 CaretAt(size_t byte) const;

    struct PlacedGlyph {
        const Glyph* glyph;
        Vec2 position;   // on the baseline, relative to the top left, y up
        int color;       // index into Colors, or -1 for the base colour
    };
    const std::vector<PlacedGlyph>& PlacedGlyphs() const { return placedGlyphs; }
    const std::vector<Color>& Colors() const { return colors; }
    float Outline() const { return outline; }
    Color OutlineColor() const { return outlineColor; }

private:
    // A character, or the end of the text.
    struct Character {
        size_t byte;
        char32_t codePoint;
        const Glyph* glyph;   // null for a line break
        int color;
        Vec2 position;
        float advance = 0;   // ems, with the kerning towards the next character
    };
    struct Line {
        size_t begin, end;   // character range, without trailing spaces
        float width;         // ems
        bool splitsWord;     // the line had to end in mid-word
    };

    void Parse(std::string_view text, const TextStyle& style);
    std::vector<Line> BreakLines(float width) const;   // width in ems; 0: only at line breaks
    void Fit(const TextStyle& style, Vec2 maxSize);
    void PlaceGlyphs(const TextStyle& style, float width);

    std::vector<Character> characters;
    std::vector<Line> lines;
    std::vector<PlacedGlyph> placedGlyphs;
    std::vector<Color> colors;
    Vec2 size;
    float fontSize = 0, outline = 0;
    Color outlineColor;
};

}   // namespace engine
