#include "platform/graphics/glyphs.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <array>
#include <atomic>
#include <filesystem>
#include <thread>
#include <unordered_map>

#include "platform/base/log.h"

namespace engine {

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

// A letter's outline in straight pieces, in texels from its field's upper left, y down.
struct Outline {
    struct Piece {
        Vec2 from, to;
    };
    std::vector<Piece> pieces;
    Vec2 corner;   // the field's upper left, from the place where the letter stands
    Vec2 pen;

    Vec2 At(const FT_Vector* point) const {
        return {static_cast<float>(point->x) / 64 - corner.x, corner.y - static_cast<float>(point->y) / 64};
    }
    void LineTo(Vec2 to) {
        if (to == pen) return;
        pieces.push_back({pen, to});
        pen = to;
    }
    // Flat enough for a field of this size.
    template <class Curve>
    void CurveTo(Curve curve) {
        constexpr int steps = 6;
        for (int step = 1; step <= steps; ++step) LineTo(curve(static_cast<float>(step) / steps));
    }
};

Outline ReadOutline(FT_Outline& from, Vec2 corner) {
    Outline outline;
    outline.corner = corner;
    static constexpr auto read = [](void* user) -> Outline& { return *static_cast<Outline*>(user); };
    FT_Outline_Funcs calls{};
    calls.move_to = [](const FT_Vector* to, void* user) {
        read(user).pen = read(user).At(to);
        return 0;
    };
    calls.line_to = [](const FT_Vector* to, void* user) {
        read(user).LineTo(read(user).At(to));
        return 0;
    };
    calls.conic_to = [](const FT_Vector* bend, const FT_Vector* to, void* user) {
        Vec2 a = read(user).pen, b = read(user).At(bend), c = read(user).At(to);
        read(user).CurveTo([=](float share) { return Mix(Mix(a, b, share), Mix(b, c, share), share); });
        return 0;
    };
    calls.cubic_to = [](const FT_Vector* first, const FT_Vector* second, const FT_Vector* to, void* user) {
        Vec2 a = read(user).pen, b = read(user).At(first), c = read(user).At(second), d = read(user).At(to);
        read(user).CurveTo([=](float share) {
            Vec2 middle = Mix(b, c, share);
            return Mix(Mix(Mix(a, b, share), middle, share), Mix(middle, Mix(c, d, share), share), share);
        });
        return 0;
    };
    FT_Outline_Decompose(&from, &calls, &outline);
    return outline;
}

// Which texels' middles lie within the letter: a line through a row's middles enters and leaves it at the outline.
std::vector<bool> Inside(const Outline& outline, int width, int height) {
    std::vector<bool> inside(size_t(width) * height);
    std::vector<std::pair<float, int>> crossings;   // and whether the outline goes down or up there
    for (int y = 0; y < height; ++y) {
        float middle = static_cast<float>(y) + 0.5f;
        crossings.clear();
        for (const auto& [from, to] : outline.pieces) {
            if ((from.y <= middle) == (to.y <= middle)) continue;
            float share = (middle - from.y) / (to.y - from.y);
            crossings.emplace_back(Mix(from.x, to.x, share), to.y > from.y ? 1 : -1);
        }
        std::sort(crossings.begin(), crossings.end());
        int turns = 0;
        size_t next = 0;
        for (int x = 0; x < width; ++x) {
            while (next < crossings.size() && crossings[next].first <= static_cast<float>(x) + 0.5f) {
                turns += crossings[next++].second;
            }
            inside[size_t(y) * width + x] = turns != 0;
        }
    }
    return inside;
}

// For each texel the nearest point of the outline. Those beside the outline are compared with its pieces, the others
// take over what their neighbours have found.
class NearestPoints {
public:
    NearestPoints(const Outline& outline, const std::vector<bool>& inside, int width, int height)
        : width(width), height(height), row(width + 2), points(size_t(row) * (height + 2), {far, far}) {
        for (const Outline::Piece& piece : outline.pieces) Compare(piece);
        KeepEdges(inside);
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x) Take(x, y, -1, -row - 1, -row, -row + 1);
            for (int x = width - 1; x >= 0; --x) Take(x, y, 1);
        }
        for (int y = height - 1; y >= 0; --y) {
            for (int x = width - 1; x >= 0; --x) Take(x, y, 1, row + 1, row, row - 1);
            for (int x = 0; x < width; ++x) Take(x, y, -1);
        }
    }

    float Distance(int x, int y) const { return (points[At(x, y)] - MiddleOf(x, y)).Length(); }

private:
    static constexpr float far = 1e4f;

    // There is one more on each side, so that all have neighbours.
    size_t At(int x, int y) const { return size_t(row) * (y + 1) + x + 1; }
    static Vec2 MiddleOf(int x, int y) { return {static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f}; }

    void Compare(const Outline::Piece& piece) {
        auto [from, to] = piece;
        Vec2 along = to - from, perLength = along / along.SquaredLength();
        int left = std::max(static_cast<int>(std::min(from.x, to.x) - 1), 0);
        int right = std::min(static_cast<int>(std::max(from.x, to.x) + 1), width - 1);
        int top = std::max(static_cast<int>(std::min(from.y, to.y) - 1), 0);
        int bottom = std::min(static_cast<int>(std::max(from.y, to.y) + 1), height - 1);
        for (int y = top; y <= bottom; ++y) {
            for (int x = left; x <= right; ++x) {
                Vec2 middle = MiddleOf(x, y), &best = points[At(x, y)];
                Vec2 point = from + along * std::clamp(Dot(middle - from, perLength), 0.0f, 1.0f);
                if ((point - middle).SquaredLength() < (best - middle).SquaredLength()) best = point;
            }
        }
    }

    // Strokes of one letter may lie on each other; where one ends within another there is no edge to be seen.
    void KeepEdges(const std::vector<bool>& inside) {
        auto isInside = [&](int x, int y) {
            return x >= 0 && x < width && y >= 0 && y < height && inside[size_t(width) * y + x];
        };
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x) {
                int around = isInside(x - 1, y) + isInside(x + 1, y) + isInside(x, y - 1) + isInside(x, y + 1);
                if (around == (isInside(x, y) ? 4 : 0)) points[At(x, y)] = {far, far};
            }
        }
    }

    template <class... Steps>
    void Take(int x, int y, Steps... toNeighbours) {
        Vec2 middle = MiddleOf(x, y), *here = &points[At(x, y)], best = *here;
        float least = (best - middle).SquaredLength();
        auto compare = [&](Vec2 point) {
            float square = (point - middle).SquaredLength();
            if (square >= least) return;
            least = square;
            best = point;
        };
        (compare(here[toNeighbours]), ...);
        *here = best;
    }

    int width, height, row;
    std::vector<Vec2> points;
};

// A letter's field on its way: the outline is read by the game's thread, the values may be found by any.
struct Field {
    const Glyph* glyph;
    int width = 0, height = 0;
    Outline outline;
    std::vector<uint8_t> values;

    explicit Field(const Glyph& glyph) : glyph(&glyph) {
        Vec2 texels = glyph.bounds.Size() * Glyphs::typeSize;
        width = static_cast<int>(texels.x + 0.5f);
        height = static_cast<int>(texels.y + 0.5f);
        FT_Face face = Open(static_cast<int>(glyph.face));
        if (FT_Load_Glyph(face, glyph.index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return;
        outline = ReadOutline(face->glyph->outline, Vec2{glyph.bounds.min.x, glyph.bounds.max.y} * Glyphs::typeSize);
    }

    void FindValues() {
        std::vector<bool> inside = Inside(outline, width, height);
        NearestPoints nearest(outline, inside, width, height);
        values.resize(inside.size());
        for (size_t index = 0; index < values.size(); ++index) {
            int x = static_cast<int>(index) % width, y = static_cast<int>(index) / width;
            float distance = std::min(nearest.Distance(x, y) / (2 * Glyphs::reach), 0.5f);
            values[index] = static_cast<uint8_t>((inside[index] ? 0.5f + distance : 0.5f - distance) * 255 + 0.5f);
        }
    }
};

}   // namespace

void Glyphs::Prepare(const std::vector<TextLayout::Letter>& letters) {
    std::vector<Field> fields;
    for (const TextLayout::Letter& letter : letters) {
        const Glyph& glyph = *letter.glyph;
        auto isSame = [&](const Field& field) { return field.glyph == &glyph; };
        if (glyph.field.texture || glyph.bounds.Size() == Vec2{}) continue;
        if (std::none_of(fields.begin(), fields.end(), isSame)) fields.emplace_back(glyph);
    }
    if (fields.empty()) return;
    std::atomic<size_t> next = 0;
    auto work = [&] {
        for (size_t index = next++; index < fields.size(); index = next++) fields[index].FindValues();
    };
    {
        // A page full of new signs would take longer than a frame.
        constexpr size_t lettersPerHelper = 8, mostHelpers = 3;
        std::vector<std::jthread> helpers;
        while (helpers.size() < std::min(fields.size() / lettersPerHelper, mostHelpers)) helpers.emplace_back(work);
        work();
    }
    for (Field& field : fields) field.glyph->field = Stencils::Add(field.values, field.width, field.height);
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

}   // namespace engine
