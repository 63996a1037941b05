#include "platform/graphics/glyphs.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <array>
#include <filesystem>
#include <unordered_map>

#include "platform/log.h"

namespace {

struct Face {
    const char* file;
    int number;         // in a file of several
    float thickening;   // shares of the type's size
    FT_Face face = nullptr;
    bool isMissing = false;
};

std::array faces{Face{"opentype/jura/Jura-Bold.otf", 0, 0.022f},
                 Face{"truetype/noto/NotoSansDisplay-Bold.ttf", 0, 0.009f},
                 Face{"truetype/noto/NotoSansDisplay-Regular.ttf", 0, 0.009f},
                 Face{"opentype/noto/NotoSansCJK-Bold.ttc", 0, 0},
                 Face{"opentype/noto/NotoSansCJK-Bold.ttc", 1, 0},
                 Face{"opentype/noto/NotoSansCJK-Regular.ttc", 0, 0},
                 Face{"opentype/noto/NotoSansCJK-Regular.ttc", 1, 0}};

// For each typeface the faces that are asked for a letter, one after the other. The first drawing of a Chinese sign is
// the Japanese one; Korean letters have a face of their own.
enum FaceNumber { jura, displayBold, displayRegular, japaneseBold, koreanBold, japaneseRegular, koreanRegular };
constexpr int none = -1;
constexpr std::array<std::array<int, 4>, 3> choices{{{jura, displayBold, japaneseBold, none},
                                                     {displayBold, japaneseBold, none, none},
                                                     {displayRegular, japaneseRegular, none, none}}};

bool IsKorean(char32_t letter) {
    return (letter >= 0xAC00 && letter <= 0xD7A3) || (letter >= 0x1100 && letter <= 0x11FF) ||
           (letter >= 0x3130 && letter <= 0x318F);
}

FT_Face Open(int number) {
    static FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    Face& face = faces[static_cast<size_t>(number)];
    if (face.face || face.isMissing) return face.face;
    std::string path = std::string("/usr/share/fonts/") + face.file;
    if (FT_New_Face(library, path.c_str(), face.number, &face.face) != 0) {
        LogFault(path + ": the typeface is missing or damaged");
        face.isMissing = true;
        return face.face = nullptr;
    }
    FT_Set_Pixel_Sizes(face.face, 0, Glyphs::typeSize);
    return face.face;
}

Glyph Measure(int number, FT_UInt index) {
    FT_Face face = Open(number);
    Glyph glyph;
    if (!face || FT_Load_Glyph(face, index, FT_LOAD_NO_SCALE) != 0) return glyph;
    float unit = 1 / static_cast<float>(face->units_per_EM);
    glyph.advance = static_cast<float>(face->glyph->advance.x) * unit;
    glyph.thickening = faces[static_cast<size_t>(number)].thickening;
    glyph.face = static_cast<uint32_t>(number);
    glyph.index = index;
    // The same whole texels as in the field.
    FT_Load_Glyph(face, index, FT_LOAD_NO_HINTING);
    const FT_Glyph_Metrics& size = face->glyph->metrics;
    auto down = [](FT_Pos place) { return static_cast<float>(place >> 6); };
    auto up = [](FT_Pos place) { return static_cast<float>((place + 63) >> 6); };
    if (size.width == 0) return glyph;
    constexpr float texel = 1.0f / Glyphs::typeSize;
    glyph.bounds = {Vec2{down(size.horiBearingX), down(size.horiBearingY - size.height)} * texel,
                    Vec2{up(size.horiBearingX + size.width), up(size.horiBearingY)} * texel};
    glyph.bounds = glyph.bounds.Grown(Glyphs::reach * texel);
    return glyph;
}

// How far each texel lies from the letter, or with `inside` from what surrounds it. A texel that the outline crosses
// tells by its coverage where the outline lies. Rows and columns are looked at one after the other, no further than a
// field reaches.
std::vector<float> Distances(const std::vector<float>& coverage, int width, int height, bool inside) {
    constexpr float far = 1e6f;
    constexpr int reach = Glyphs::reach;
    std::vector<float> squares(coverage.size(), far), columns(coverage.size(), far);
    for (size_t index = 0; index < coverage.size(); ++index) {
        float covered = inside ? 1 - coverage[index] : coverage[index];
        float distance = std::max(0.5f - covered, 0.0f);
        if (covered > 0) squares[index] = distance * distance;
    }
    for (int y = 0; y < height; ++y) {
        float* nearest = &columns[size_t(y) * width];
        for (int other = std::max(y - reach, 0); other < std::min(y + reach + 1, height); ++other) {
            const float* row = &squares[size_t(other) * width];
            float away = static_cast<float>((other - y) * (other - y));
            for (int x = 0; x < width; ++x) nearest[x] = std::min(nearest[x], row[x] + away);
        }
    }
    std::fill(squares.begin(), squares.end(), far);
    for (int step = -reach; step <= reach; ++step) {
        float away = static_cast<float>(step * step);
        int from = std::max(-step, 0), to = std::min(width - step, width);
        for (int y = 0; y < height; ++y) {
            float* nearest = &squares[size_t(y) * width];
            const float* row = &columns[size_t(y) * width];
            for (int x = from; x < to; ++x) nearest[x] = std::min(nearest[x], row[x + step] + away);
        }
    }
    for (float& square : squares) square = std::sqrt(square);
    return squares;
}

Stencil MakeField(const Glyph& glyph) {
    FT_Face face = Open(static_cast<int>(glyph.face));
    if (FT_Load_Glyph(face, glyph.index, FT_LOAD_NO_HINTING) != 0) return {};
    if (FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL) != 0) return {};
    const FT_Bitmap& picture = face->glyph->bitmap;
    Vec2 texels = glyph.bounds.Size() * Glyphs::typeSize;
    int width = static_cast<int>(texels.x + 0.5f), height = static_cast<int>(texels.y + 0.5f);
    std::vector<float> coverage(size_t(width) * height);
    int left = face->glyph->bitmap_left - static_cast<int>(std::lround(glyph.bounds.min.x * Glyphs::typeSize));
    int top = static_cast<int>(std::lround(glyph.bounds.max.y * Glyphs::typeSize)) - face->glyph->bitmap_top;
    for (int y = 0; y < static_cast<int>(picture.rows); ++y) {
        for (int x = 0; x < static_cast<int>(picture.width); ++x) {
            if (x + left < 0 || x + left >= width || y + top < 0 || y + top >= height) continue;
            coverage[size_t(y + top) * width + x + left] =
                static_cast<float>(picture.buffer[y * picture.pitch + x]) / 255;
        }
    }
    std::vector<float> outside = Distances(coverage, width, height, false);
    std::vector<float> inside = Distances(coverage, width, height, true);
    std::vector<uint8_t> values(coverage.size());
    for (size_t index = 0; index < values.size(); ++index) {
        float share = 0.5f + (inside[index] - outside[index]) / (2 * Glyphs::reach);
        values[index] = static_cast<uint8_t>(std::clamp(share, 0.0f, 1.0f) * 255 + 0.5f);
    }
    return Stencils::Add(values, width, height);
}

}   // namespace

const Stencil& Glyph::Field() const {
    if (field.texture == 0) field = MakeField(*this);
    return field;
}

const Glyph& Glyphs::Find(Typeface typeface, char32_t letter) {
    static std::array<std::unordered_map<char32_t, Glyph>, choices.size()> all;
    auto& glyphs = all[static_cast<size_t>(typeface)];
    if (auto found = glyphs.find(letter); found != glyphs.end()) return found->second;
    for (int number : choices[static_cast<size_t>(typeface)]) {
        if (number == none) break;
        if (IsKorean(letter) && (number == japaneseBold || number == japaneseRegular)) ++number;
        FT_Face face = Open(number);
        FT_UInt index = face ? FT_Get_Char_Index(face, letter) : 0;
        if (index != 0) return glyphs[letter] = Measure(number, index);
    }
    // The typeface's own sign for what it lacks.
    return glyphs[letter] = Measure(choices[static_cast<size_t>(typeface)][0], 0);
}

float Glyphs::CapitalHeight(Typeface typeface) {
    const Glyph& letter = Find(typeface, 'H');
    return letter.bounds.max.y - static_cast<float>(reach) / typeSize;
}
