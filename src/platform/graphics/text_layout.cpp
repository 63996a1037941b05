#include "platform/graphics/text_layout.h"

#include <array>
#include <charconv>
#include <clocale>
#include <cwctype>

#include "platform/graphics/glyphs.h"

namespace engine {

namespace {

constexpr float lineHeight = 1.24f;   // shares of the type's size; Vietnamese capitals carry two signs on their heads

// The character that begins at a byte, which moves on behind it. What isn't UTF-8 is shown as its sign for that.
char32_t TakeLetter(std::string_view text, size_t& byte) {
    auto first = static_cast<unsigned char>(text[byte++]);
    if (first < 0x80) return first;
    int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
    char32_t letter = first & (0x3F >> more);
    for (; more > 0; --more) {
        if (first < 0xC0 || byte >= text.size() || (text[byte] & 0xC0) != 0x80) return 0xFFFD;
        letter = letter << 6 | (static_cast<unsigned char>(text[byte++]) & 0x3F);
    }
    return letter;
}

// In every alphabet, whatever the device's language is.
char32_t Capital(char32_t letter) {
    static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return unicode ? static_cast<char32_t>(towupper_l(static_cast<wint_t>(letter), unicode)) : letter;
}

// "#FFC83D", or one of the game's colours by name.
bool ReadColor(std::string_view text, Color& color) {
    static constexpr std::array<std::pair<std::string_view, uint32_t>, 9> names{{{"red", 0xFF4D5E},
                                                                                 {"green", 0x5CF0A8},
                                                                                 {"gold", 0xFFC83D},
                                                                                 {"cyan", 0x35D6FF},
                                                                                 {"orange", 0xFF8A3D},
                                                                                 {"magenta", 0xFF3D8F},
                                                                                 {"violet", 0x9A70FF},
                                                                                 {"steel", 0xC9D4E8},
                                                                                 {"white", 0xF4F8FF}}};
    uint32_t value = 0;
    if (text.starts_with('#')) {
        text.remove_prefix(1);
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
        if (text.size() != 6 || error != std::errc() || end != text.data() + 6) return false;
    } else {
        auto named = std::find_if(names.begin(), names.end(), [&](auto& entry) { return entry.first == text; });
        if (named == names.end()) return false;
        value = named->second;
    }
    auto part = [&](int shift) { return static_cast<float>(value >> shift & 255) / 255; };
    color = {part(16), part(8), part(0), 1};
    return true;
}

// Chinese signs and kana need no blank between them to be parted; Korean is parted at its blanks.
bool StandsAlone(char32_t letter) {
    return (letter >= 0x2E80 && letter <= 0x312F) || (letter >= 0x3190 && letter <= 0x9FFF) ||
           (letter >= 0xF900 && letter <= 0xFAFF) || (letter >= 0xFF00 && letter <= 0xFFEF);
}

bool IsOneOf(char32_t letter, std::u32string_view letters) { return letters.find(letter) != letters.npos; }

bool MayBreakBetween(char32_t before, char32_t after) {
    if (IsOneOf(after, U"、。，．・：；？！）」』】〕》〉ーぁぃぅぇぉっゃゅょァィゥェォッャュョ,.!?:;)]}%…"))
        return false;
    if (IsOneOf(before, U"（「『【〔《〈([{")) return false;
    return before == ' ' || before == '-' || StandsAlone(before) || StandsAlone(after);
}

}   // namespace

TextLayout::TextLayout(std::string_view text, const TextStyle& style, Vec2 room)
    : typeSize(style.typeSize), outline(style.outline), outlineColor(style.outlineColor) {
    ReadSigns(text, style);
    Fit(style, room);
    Place(style, room.x);
}

void TextLayout::ReadSigns(std::string_view text, const TextStyle& style) {
    int color = -1;
    for (size_t byte = 0; byte < text.size();) {
        size_t end = text[byte] == '<' && !style.plain ? text.find('>', byte) : text.npos;
        if (end != text.npos) {
            std::string_view tag = text.substr(byte + 1, end - byte - 1);
            bool closes = tag == "/" || tag == "/color";
            if (tag.starts_with("color=")) tag.remove_prefix(6);
            Color read;
            if (closes) color = -1;
            else if (ReadColor(tag, read)) {
                color = static_cast<int>(colors.size());
                colors.push_back(read);
            } else end = text.npos;
        }
        if (end != text.npos) {
            byte = end + 1;
            continue;
        }
        size_t begin = byte;
        char32_t letter = TakeLetter(text, byte);
        if (letter == '\r') continue;
        if (style.capitals) letter = Capital(letter);
        signs.push_back({begin, letter, letter == '\n' ? nullptr : &Glyphs::Find(style.typeface, letter), color, {}});
    }
    signs.push_back({text.size(), '\n', nullptr, color, {}});
}

std::vector<TextLayout::Line> TextLayout::Break(float width) const {
    std::vector<Line> broken;
    size_t begin = 0, chance = 0;         // the newest place at which the line may end
    float length = 0, chanceLength = 0;   // up to there
    bool splits = false;
    auto end = [&](size_t at, float used, size_t next) {
        size_t seen = at;
        while (seen > begin && signs[seen - 1].letter == ' ') used -= signs[--seen].glyph->advance;
        broken.push_back({begin, seen, used, std::exchange(splits, false)});
        begin = chance = next;
        length -= chanceLength;
        chanceLength = 0;
    };
    for (size_t index = 0; index < signs.size(); ++index) {
        const Sign& sign = signs[index];
        if (!sign.glyph) {
            end(index, length, index + 1);
            length = 0;
            continue;
        }
        if (index > begin && MayBreakBetween(signs[index - 1].letter, sign.letter)) {
            chance = index;
            chanceLength = length;
        }
        length += sign.glyph->advance;
        if (width <= 0 || length <= width || sign.letter == ' ' || index == begin) continue;
        if (chance == begin) {   // a word that is longer than the line
            chance = index;
            chanceLength = length - sign.glyph->advance;
            splits = true;
        }
        end(chance, chanceLength, chance);
    }
    return broken;
}

void TextLayout::Fit(const TextStyle& style, Vec2 room) {
    lines = Break(0);
    float widest = 0;
    for (const Line& line : lines) widest = std::max(widest, line.width);
    if (room.x <= 0 || widest * typeSize <= room.x) {
        if (style.leastSize <= 0 || room.y <= 0) return;
    } else if (style.leastSize > 0 && (!style.wraps || widest * style.leastSize <= room.x)) {
        typeSize = std::max(room.x / widest, style.leastSize);
    }
    // A hair of room more, since the sum of the same widths can come out larger.
    auto lineWidth = [&] { return style.wraps && room.x > 0 ? room.x / typeSize * 1.0001f : 0; };
    auto isTooHigh = [&] {
        float height = static_cast<float>(lines.size()) * lineHeight * style.lineSpacing * typeSize;
        return room.y > 0 && height > room.y * 1.0001f;
    };
    lines = Break(lineWidth());
    while (typeSize > style.leastSize && style.leastSize > 0 &&
           (isTooHigh() || std::ranges::any_of(lines, &Line::splitsWord))) {
        typeSize = std::max(typeSize - 1, style.leastSize);
        lines = Break(lineWidth());
    }
}

void TextLayout::Place(const TextStyle& style, float width) {
    for (const Line& line : lines) size.x = std::max(size.x, line.width * typeSize);
    float room = width > 0 ? width : size.x;
    float height = lineHeight * style.lineSpacing * typeSize;
    size.y = height * static_cast<float>(lines.size());
    // Capitals stand in the middle of their line.
    float y = -height / 2 - Glyphs::CapitalHeight(style.typeface) * typeSize / 2;
    size_t next = 0;
    for (const Line& line : lines) {
        float x = (room - line.width * typeSize) * static_cast<float>(style.align) / 2;
        for (; next < signs.size() && (next < line.end || &line == &lines.back() || next < (&line)[1].begin); ++next) {
            Sign& sign = signs[next];
            sign.place = {x, y};
            if (!sign.glyph) continue;
            if (next < line.end && sign.letter != ' ') letters.push_back({sign.glyph, sign.place, sign.color});
            x += sign.glyph->advance * typeSize;
        }
        y -= height;
    }
}

Vec2 TextLayout::CaretAt(size_t byte) const {
    auto sign = std::find_if(signs.begin(), signs.end(), [&](const Sign& sign) { return sign.byte >= byte; });
    return sign == signs.end() ? Vec2{} : sign->place;
}

}   // namespace engine
