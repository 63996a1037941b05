// Text layout in four steps: parse UTF-8 and colour tags into characters, break them into lines greedily, shrink the
// font until the lines fit, and position the glyphs. Widths are kept in ems, so trying another font size needs no new
// measuring.
//
// The game's languages are all left-to-right and need no shaping, so glyph advances, kerning and a few CJK
// line-breaking rules are enough.

#include "platform/graphics/text_layout.h"

#include <array>
#include <charconv>
#include <clocale>
#include <cwctype>
#include <utility>

#include "platform/base/utf8.h"
#include "platform/graphics/glyphs.h"

namespace engine {

namespace {

constexpr float lineHeight = 1.24f;   // ems; leaves space for stacked Vietnamese diacritics

// Works for all scripts, regardless of the device's locale.
char32_t ToUpper(char32_t codePoint) {
    // Created once. If the device lacks this locale, characters stay as they are.
    static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return unicode ? static_cast<char32_t>(towupper_l(static_cast<wint_t>(codePoint), unicode)) : codePoint;
}

// "#FFC83D", or one of the skin's colours by name.
bool ParseColor(std::string_view text, Color& color) {
    uint32_t value = 0;
    if (text.starts_with('#')) {
        text.remove_prefix(1);
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
        // Parsing stops at the first character that isn't a hex digit, so the end has to be
        // checked too: "12G456" has six characters but stops after two.
        if (text.size() != 6 || error != std::errc() || end != text.data() + 6) return false;
    } else {
        const auto& names = GetEngineSettings().skin.textColors;
        auto named = names.find(text);
        if (named == names.end()) return false;
        value = named->second;
    }
    auto channel = [&](int shift) { return static_cast<float>(value >> shift & 255) / 255; };
    color = {channel(16), channel(8), channel(0), 1};
    return true;
}

// Lines can break between any Han characters or kana. Korean breaks at spaces.
bool BreaksAnywhere(char32_t codePoint) {
    return (codePoint >= 0x2E80 && codePoint <= 0x312F) || (codePoint >= 0x3190 && codePoint <= 0x9FFF) ||
           (codePoint >= 0xF900 && codePoint <= 0xFAFF) || (codePoint >= 0xFF00 && codePoint <= 0xFFEF);
}

bool IsOneOf(char32_t codePoint, std::u32string_view set) { return set.find(codePoint) != set.npos; }

bool MayBreakBetween(char32_t before, char32_t after) {
    // Closing marks and small kana must not start a line. This comes before the check for spaces,
    // so "Oui !" stays together even though it has a space.
    if (IsOneOf(after, U"、。，．・：；？！）」』】〕》〉ーぁぃぅぇぉっゃゅょァィゥェォッャュョ,.!?:;)]}%…"))
        return false;
    if (IsOneOf(before, U"（「『【〔《〈([{")) return false;
    return before == ' ' || before == '-' || BreaksAnywhere(before) || BreaksAnywhere(after);
}

}   // namespace

// The order matters: Fit measures the parsed characters, and PlaceGlyphs needs the final font size
// and lines.
TextLayout::TextLayout(std::string_view text, const TextStyle& style, Vec2 maxSize)
    : fontSize(style.fontSize), outline(style.outline), outlineColor(style.outlineColor) {
    Parse(text, style);
    Fit(style, maxSize);
    PlaceGlyphs(style, maxSize.x);
}

void TextLayout::Parse(std::string_view text, const TextStyle& style) {
    int color = -1;
    for (size_t byte = 0; byte < text.size();) {
        size_t end = text[byte] == '<' && !style.plain ? text.find('>', byte) : text.npos;
        if (end != text.npos) {
            std::string_view tag = text.substr(byte + 1, end - byte - 1);
            bool closes = tag == "/" || tag == "/color";
            if (tag.starts_with("color=")) tag.remove_prefix(6);
            Color parsed;
            // Tags don't nest: a closing tag returns to the base colour, not to the colour before.
            // A tag that names no known colour is kept as ordinary text, starting with its '<'.
            if (closes) color = -1;
            else if (ParseColor(tag, parsed)) {
                color = static_cast<int>(colors.size());
                colors.push_back(parsed);
            } else end = text.npos;
        }
        if (end != text.npos) {
            byte = end + 1;
            continue;
        }
        size_t begin = byte;
        // Moves `byte` past the character, which is why its start was saved. Malformed input
        // becomes a replacement character.
        char32_t codePoint = DecodeUtf8(text, byte).value_or(U'\uFFFD');
        if (codePoint == '\r') continue;
        if (style.capitals) codePoint = ToUpper(codePoint);
        characters.push_back(
            {begin, codePoint, codePoint == '\n' ? nullptr : &Glyphs::Find(style.typeface, codePoint), color, {}});
    }
    // A final line break closes the last line in BreakLines and gives the caret a place after the
    // text. Empty text thus still has one line.
    characters.push_back({text.size(), '\n', nullptr, color, {}});
    // A second pass, because kerning needs the next character's glyph.
    for (size_t index = 0; index + 1 < characters.size(); ++index) {
        const Glyph *glyph = characters[index].glyph, *next = characters[index + 1].glyph;
        if (glyph) characters[index].advance = glyph->advance + (next ? Glyphs::Kerning(*glyph, *next) : 0);
    }
}

// Goes through the characters once and remembers the last place where a break is allowed. When a
// line gets too long, it ends there and the rest is carried over. With a width of 10 and
// characters of 1 em, "aaaa bbbbbbb" overflows at the sixth b with a length of 11; the line ends
// before the first b, and 6 ems carry over.
std::vector<TextLayout::Line> TextLayout::BreakLines(float width) const {
    std::vector<Line> result;
    size_t begin = 0, breakAt = 0;         // the last break opportunity
    float length = 0, lengthAtBreak = 0;   // of the line so far, and up to breakAt
    bool splits = false;
    auto end = [&](size_t at, float used, size_t next) {
        size_t visibleEnd = at;
        // Trailing spaces don't count towards the width, or centred and right-aligned lines would
        // look shifted.
        while (visibleEnd > begin && characters[visibleEnd - 1].codePoint == ' ')
            used -= characters[--visibleEnd].advance;
        result.push_back({begin, visibleEnd, used, std::exchange(splits, false)});
        // breakAt equal to begin means that the line has no break opportunity yet.
        begin = breakAt = next;
        length -= lengthAtBreak;
        lengthAtBreak = 0;
    };
    for (size_t index = 0; index < characters.size(); ++index) {
        const Character& character = characters[index];
        if (!character.glyph) {
            end(index, length, index + 1);
            length = 0;
            continue;
        }
        if (index > begin && MayBreakBetween(characters[index - 1].codePoint, character.codePoint)) {
            breakAt = index;
            lengthAtBreak = length;
        }
        length += character.advance;
        // Spaces may hang over the edge, since they are trimmed. A line's first character stays
        // even if it is too wide, so each line holds at least one and the loop moves on.
        if (width <= 0 || length <= width || character.codePoint == ' ' || index == begin) continue;
        if (breakAt == begin) {   // a word that is longer than the line
            breakAt = index;
            lengthAtBreak = length - character.advance;
            splits = true;
        }
        end(breakAt, lengthAtBreak, breakAt);
    }
    return result;
}

void TextLayout::Fit(const TextStyle& style, Vec2 maxSize) {
    // Measures the text unwrapped first. If it fits and needs no check of its height, these lines
    // are final.
    lines = BreakLines(0);
    float widest = 0;
    for (const Line& line : lines) widest = std::max(widest, line.width);
    if (maxSize.x <= 0 || widest * fontSize <= maxSize.x) {
        if (style.minFontSize <= 0 || maxSize.y <= 0) return;
    } else if (style.minFontSize > 0 && (!style.wraps || widest * style.minFontSize <= maxSize.x)) {
        // Shrinks just enough to avoid wrapping. At size 28, 10 ems take 280 units; for a width of
        // 200 and a minimum of 16 the size becomes 20. With a minimum of 24 they can't fit, so
        // wrapping text stays at 28 and breaks into lines.
        fontSize = std::max(maxSize.x / widest, style.minFontSize);
    }
    // Allow a small tolerance for rounding errors in the summed widths.
    auto lineWidth = [&] { return style.wraps && maxSize.x > 0 ? maxSize.x / fontSize * 1.0001f : 0; };
    auto isTooTall = [&] {
        float height = static_cast<float>(lines.size()) * lineHeight * style.lineSpacing * fontSize;
        return maxSize.y > 0 && height > maxSize.y * 1.0001f;
    };
    lines = BreakLines(lineWidth());
    // Lines are broken anew at each size, as a smaller font may need fewer of them. At the minimum
    // size the loop ends even if the text is still too tall or a word is split.
    while (fontSize > style.minFontSize && style.minFontSize > 0 &&
           (isTooTall() || std::ranges::any_of(lines, &Line::splitsWord))) {
        fontSize = std::max(fontSize - 1, style.minFontSize);
        lines = BreakLines(lineWidth());
    }
}

void TextLayout::PlaceGlyphs(const TextStyle& style, float width) {
    for (const Line& line : lines) size.x = std::max(size.x, line.width * fontSize);
    // Without a width limit, lines are aligned within the widest one.
    float alignWidth = width > 0 ? width : size.x;
    float height = lineHeight * style.lineSpacing * fontSize;
    size.y = height * static_cast<float>(lines.size());
    // Centre the cap height in the line.
    float y = -height / 2 - Glyphs::CapHeight(style.typeface) * fontSize / 2;
    size_t next = 0;
    for (const Line& line : lines) {
        // Align counts 0, 1, 2 from the left, so a line of 160 in a width of 200 starts at 0, 20
        // or 40.
        float x = (alignWidth - line.width * fontSize) * static_cast<float>(style.align) / 2;
        // Also visits the trimmed spaces and line breaks between two lines, and everything left
        // after the last. They draw nothing, but CaretAt needs their positions.
        for (; next < characters.size() && (next < line.end || &line == &lines.back() || next < (&line)[1].begin);
             ++next) {
            Character& character = characters[next];
            character.position = {x, y};
            if (!character.glyph) continue;
            if (next < line.end && character.codePoint != ' ')
                placedGlyphs.push_back({character.glyph, character.position, character.color});
            x += character.advance * fontSize;
        }
        y -= height;
    }
}

Vec2 TextLayout::CaretAt(size_t byte) const {
    // A byte inside a tag or a character leads to the next character: in "<#FFC83D>250", byte 3
    // gives the caret before the 2. Beyond the end of the text the result is zero.
    auto character = std::find_if(characters.begin(), characters.end(),
                                  [&](const Character& character) { return character.byte >= byte; });
    return character == characters.end() ? Vec2{} : character->position;
}

}   // namespace engine
