// Glyphs are drawn from signed distance fields (SDFs), so one texture serves every font size and outline width.
//
// FreeType supplies the outline, which is flattened into line segments. A scanline pass with the non-zero winding rule
// finds the texels inside. Texels on the edge get their exact nearest point on the outline, and two sweeps propagate
// those points to all others, in time linear in the number of texels.
//
// We generate the SDFs ourselves because glyphs are created on first use, in mid-frame: this has to be fast, run on
// worker threads (a FreeType face is not thread-safe), and cope with overlapping strokes.

#include "platform/graphics/glyphs.h"

#include <ft2build.h>
#include <hb.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <array>
#include <atomic>
#include <filesystem>
#include <thread>
#include <unordered_map>

#include "platform/base/log.h"
#include "platform/io/resources.h"

namespace engine {

namespace {

// By code point, for each typeface.
std::array<std::unordered_map<char32_t, Glyph>, std::tuple_size_v<decltype(EngineSettings::typefaces)>> cache;

struct Face : FontFace {
    Typeface typeface;
    FT_Face face = nullptr;
    std::shared_ptr<hb_font_t> shaper = {};   // reads the kerning, which FreeType can't take from a GPOS table
    bool isMissing = false;
};

// The fallback chains of all typefaces, one after another. A face is opened on first use.
std::vector<Face>& Faces() {
    static std::vector<Face> faces = [] {
        std::vector<Face> all;
        const auto& chains = GetEngineSettings().typefaces;
        for (size_t typeface = 0; typeface < chains.size(); ++typeface) {
            for (const FontFace& font : chains[typeface]) all.push_back({font, static_cast<Typeface>(typeface)});
        }
        return all;
    }();
    return faces;
}

bool IsKorean(char32_t codePoint) {
    return (codePoint >= 0xAC00 && codePoint <= 0xD7A3) || (codePoint >= 0x1100 && codePoint <= 0x11FF) ||
           (codePoint >= 0x3130 && codePoint <= 0x318F);
}

FT_Face Open(size_t faceIndex) {
    static FT_Library library = [] {
        FT_Library created = nullptr;
        FT_Init_FreeType(&created);
        return created;
    }();
    Face& face = Faces()[faceIndex];
    if (face.face || face.isMissing) return face.face;
    if (FT_New_Face(library, FindResource(face.file).c_str(), face.collectionIndex, &face.face) != 0) {
        LogError(face.file + ": font is missing or corrupt");
        face.isMissing = true;
        return face.face = nullptr;
    }
    FT_Set_Pixel_Sizes(face.face, 0, Glyphs::sdfFontSize);
    return face.face;
}

Glyph Measure(size_t faceIndex, FT_UInt index) {
    FT_Face face = Open(faceIndex);
    Glyph glyph;
    if (!face || FT_Load_Glyph(face, index, FT_LOAD_NO_SCALE) != 0) return glyph;
    float unit = 1 / static_cast<float>(face->units_per_EM);
    glyph.advance = static_cast<float>(face->glyph->advance.x) * unit;
    glyph.dilation = Faces()[faceIndex].dilation;
    glyph.face = static_cast<uint32_t>(faceIndex);
    glyph.index = index;
    // Round the bounds outwards to whole texels, to match the SDF.
    FT_Load_Glyph(face, index, FT_LOAD_NO_HINTING);
    const FT_Glyph_Metrics& metrics = face->glyph->metrics;
    auto floorTexels = [](FT_Pos value) { return static_cast<float>(value >> 6); };
    auto ceilTexels = [](FT_Pos value) { return static_cast<float>((value + 63) >> 6); };
    if (metrics.width == 0) return glyph;
    constexpr float texel = 1.0f / Glyphs::sdfFontSize;
    glyph.bounds = {Vec2{floorTexels(metrics.horiBearingX), floorTexels(metrics.horiBearingY - metrics.height)} * texel,
                    Vec2{ceilTexels(metrics.horiBearingX + metrics.width), ceilTexels(metrics.horiBearingY)} * texel};
    glyph.bounds = glyph.bounds.Expanded(Glyphs::sdfSpread * texel);
    return glyph;
}

float MeasureKerning(const Glyph& left, const Glyph& right) {
    Face& face = Faces()[left.face];
    if (!face.shaper) {
        hb_blob_t* file = hb_blob_create_from_file(FindResource(face.file).c_str());
        hb_face_t* tables = hb_face_create(file, static_cast<unsigned>(face.collectionIndex));
        face.shaper = {hb_font_create(tables), hb_font_destroy};
        hb_face_destroy(tables);
        hb_blob_destroy(file);
    }
    const uint32_t pair[] = {left.codePoint, right.codePoint};
    const hb_feature_t noLigatures{HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END};
    std::unique_ptr<hb_buffer_t, decltype(&hb_buffer_destroy)> buffer(hb_buffer_create(), hb_buffer_destroy);
    hb_buffer_add_utf32(buffer.get(), pair, 2, 0, 2);
    hb_buffer_guess_segment_properties(buffer.get());
    hb_shape(face.shaper.get(), buffer.get(), &noLigatures, 1);
    if (hb_buffer_get_length(buffer.get()) != 2) return 0;
    const hb_position_t advance = hb_buffer_get_glyph_positions(buffer.get(), nullptr)[0].x_advance;
    return static_cast<float>(advance - hb_font_get_glyph_h_advance(face.shaper.get(), left.index)) /
           face.face->units_per_EM;
}

// A glyph outline flattened to line segments, in texels from the SDF's top left, y down.
struct Outline {
    struct Segment {
        Vec2 from, to;
    };
    std::vector<Segment> segments;
    Vec2 corner;   // the SDF's top left, relative to the glyph origin
    Vec2 pen;

    Vec2 At(const FT_Vector* point) const {
        return {static_cast<float>(point->x) / 64 - corner.x, corner.y - static_cast<float>(point->y) / 64};
    }
    void LineTo(Vec2 to) {
        if (to == pen) return;
        segments.push_back({pen, to});
        pen = to;
    }
    // A fixed number of steps is accurate enough at this SDF size.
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
    FT_Outline_Funcs callbacks{};
    callbacks.move_to = [](const FT_Vector* to, void* user) {
        read(user).pen = read(user).At(to);
        return 0;
    };
    callbacks.line_to = [](const FT_Vector* to, void* user) {
        read(user).LineTo(read(user).At(to));
        return 0;
    };
    callbacks.conic_to = [](const FT_Vector* control, const FT_Vector* to, void* user) {
        Vec2 a = read(user).pen, b = read(user).At(control), c = read(user).At(to);
        read(user).CurveTo([=](float t) { return Lerp(Lerp(a, b, t), Lerp(b, c, t), t); });
        return 0;
    };
    callbacks.cubic_to = [](const FT_Vector* first, const FT_Vector* second, const FT_Vector* to, void* user) {
        Vec2 a = read(user).pen, b = read(user).At(first), c = read(user).At(second), d = read(user).At(to);
        read(user).CurveTo([=](float t) {
            Vec2 center = Lerp(b, c, t);
            return Lerp(Lerp(Lerp(a, b, t), center, t), Lerp(center, Lerp(c, d, t), t), t);
        });
        return 0;
    };
    FT_Outline_Decompose(&from, &callbacks, &outline);
    return outline;
}

// Marks the texels whose centres are inside the glyph, by scanline with the non-zero winding rule.
std::vector<bool> InsideMask(const Outline& outline, int width, int height) {
    std::vector<bool> inside(size_t(width) * height);
    std::vector<std::pair<float, int>> crossings;   // x and winding direction
    for (int y = 0; y < height; ++y) {
        float center = static_cast<float>(y) + 0.5f;
        crossings.clear();
        for (const auto& [from, to] : outline.segments) {
            if ((from.y <= center) == (to.y <= center)) continue;
            float t = (center - from.y) / (to.y - from.y);
            crossings.emplace_back(Lerp(from.x, to.x, t), to.y > from.y ? 1 : -1);
        }
        std::sort(crossings.begin(), crossings.end());
        int winding = 0;
        size_t next = 0;
        for (int x = 0; x < width; ++x) {
            while (next < crossings.size() && crossings[next].first <= static_cast<float>(x) + 0.5f) {
                winding += crossings[next++].second;
            }
            inside[size_t(y) * width + x] = winding != 0;
        }
    }
    return inside;
}

// The nearest outline point for each texel. Texels next to the outline are tested against its segments; the rest take
// the best of their neighbours' results.
class NearestPoints {
public:
    NearestPoints(const Outline& outline, const std::vector<bool>& inside, int width, int height)
        : width(width), height(height), stride(width + 2), points(size_t(stride) * (height + 2), {far, far}) {
        for (const Outline::Segment& segment : outline.segments) Seed(segment);
        KeepEdges(inside);
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x) Propagate(x, y, -1, -stride - 1, -stride, -stride + 1);
            for (int x = width - 1; x >= 0; --x) Propagate(x, y, 1);
        }
        for (int y = height - 1; y >= 0; --y) {
            for (int x = width - 1; x >= 0; --x) Propagate(x, y, 1, stride + 1, stride, stride - 1);
            for (int x = 0; x < width; ++x) Propagate(x, y, -1);
        }
    }

    float Distance(int x, int y) const { return (points[At(x, y)] - CenterOf(x, y)).Length(); }

private:
    static constexpr float far = 1e4f;

    // The grid has a one-texel border, so every texel has neighbours.
    size_t At(int x, int y) const { return size_t(stride) * (y + 1) + x + 1; }
    static Vec2 CenterOf(int x, int y) { return {static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f}; }

    void Seed(const Outline::Segment& segment) {
        auto [from, to] = segment;
        Vec2 along = to - from, perLength = along / along.SquaredLength();
        int left = std::max(static_cast<int>(std::min(from.x, to.x) - 1), 0);
        int right = std::min(static_cast<int>(std::max(from.x, to.x) + 1), width - 1);
        int top = std::max(static_cast<int>(std::min(from.y, to.y) - 1), 0);
        int bottom = std::min(static_cast<int>(std::max(from.y, to.y) + 1), height - 1);
        for (int y = top; y <= bottom; ++y) {
            for (int x = left; x <= right; ++x) {
                Vec2 center = CenterOf(x, y), &best = points[At(x, y)];
                Vec2 point = from + along * std::clamp(Dot(center - from, perLength), 0.0f, 1.0f);
                if ((point - center).SquaredLength() < (best - center).SquaredLength()) best = point;
            }
        }
    }

    // Strokes may overlap. Discard the outline where it runs inside another stroke, since no edge is visible there.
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

    template <class... Offsets>
    void Propagate(int x, int y, Offsets... neighborOffsets) {
        Vec2 center = CenterOf(x, y), *here = &points[At(x, y)], best = *here;
        float bestSquared = (best - center).SquaredLength();
        auto compare = [&](Vec2 point) {
            float squared = (point - center).SquaredLength();
            if (squared >= bestSquared) return;
            bestSquared = squared;
            best = point;
        };
        (compare(here[neighborOffsets]), ...);
        *here = best;
    }

    int width, height, stride;
    std::vector<Vec2> points;
};

// Generates one glyph's SDF. Construct it on the main thread; Compute can run on any thread.
struct SdfJob {
    const Glyph* glyph;
    int width = 0, height = 0;
    Outline outline;
    std::vector<uint8_t> values;

    explicit SdfJob(const Glyph& glyph) : glyph(&glyph) {
        Vec2 texels = glyph.bounds.Size() * Glyphs::sdfFontSize;
        width = static_cast<int>(texels.x + 0.5f);
        height = static_cast<int>(texels.y + 0.5f);
        FT_Face face = Open(glyph.face);
        if (FT_Load_Glyph(face, glyph.index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return;
        outline = ReadOutline(face->glyph->outline, Vec2{glyph.bounds.min.x, glyph.bounds.max.y} * Glyphs::sdfFontSize);
    }

    void Compute() {
        std::vector<bool> inside = InsideMask(outline, width, height);
        NearestPoints nearest(outline, inside, width, height);
        values.resize(inside.size());
        for (size_t index = 0; index < values.size(); ++index) {
            int x = static_cast<int>(index) % width, y = static_cast<int>(index) / width;
            float distance = std::min(nearest.Distance(x, y) / (2 * Glyphs::sdfSpread), 0.5f);
            values[index] = static_cast<uint8_t>((inside[index] ? 0.5f + distance : 0.5f - distance) * 255 + 0.5f);
        }
    }
};

}   // namespace

void Glyphs::Prepare(const std::vector<TextLayout::PlacedGlyph>& glyphs) {
    std::vector<SdfJob> jobs;
    for (const TextLayout::PlacedGlyph& placed : glyphs) {
        const Glyph& glyph = *placed.glyph;
        auto isSame = [&](const SdfJob& job) { return job.glyph == &glyph; };
        if (glyph.sdf.texture || glyph.bounds.Size() == Vec2{}) continue;
        if (std::none_of(jobs.begin(), jobs.end(), isSame)) jobs.emplace_back(glyph);
    }
    if (jobs.empty()) return;
    std::atomic<size_t> next = 0;
    auto work = [&] {
        for (size_t index = next++; index < jobs.size(); index = next++) jobs[index].Compute();
    };
    {
        // A chat message full of new glyphs would take longer than a frame on one thread.
        constexpr size_t glyphsPerWorker = 16, maxWorkers = 3;
        std::vector<std::jthread> workers;
        while (workers.size() < std::min(jobs.size() / glyphsPerWorker, maxWorkers)) workers.emplace_back(work);
        work();
    }
    for (SdfJob& job : jobs) job.glyph->sdf = AlphaAtlas::Add(job.values, job.width, job.height);
}

void Glyphs::LimitMemory() {
    if (!AlphaAtlas::ClearIfFull()) return;
    for (auto& glyphs : cache) {
        for (auto& [codePoint, glyph] : glyphs) glyph.sdf = {};
    }
}

const Glyph& Glyphs::Find(Typeface typeface, char32_t codePoint) {
    auto& glyphs = cache[static_cast<size_t>(typeface)];
    if (auto found = glyphs.find(codePoint); found != glyphs.end()) return found->second;
    const std::vector<Face>& faces = Faces();
    auto first = static_cast<size_t>(std::ranges::find(faces, typeface, &Face::typeface) - faces.begin());
    for (size_t faceIndex = first; faceIndex < faces.size() && faces[faceIndex].typeface == typeface; ++faceIndex) {
        if (faces[faceIndex].hangulOnly && !IsKorean(codePoint)) continue;
        FT_Face face = Open(faceIndex);
        FT_UInt index = face ? FT_Get_Char_Index(face, codePoint) : 0;
        if (index == 0) continue;
        Glyph& glyph = glyphs[codePoint] = Measure(faceIndex, index);
        glyph.codePoint = codePoint;
        return glyph;
    }
    // Fall back to the font's missing-glyph symbol.
    return glyphs[codePoint] = Measure(first, 0);
}

float Glyphs::Kerning(const Glyph& left, const Glyph& right) {
    constexpr char32_t lastKerned = 0x2000;   // later scripts have square glyphs
    auto isKerned = [](const Glyph& glyph) { return glyph.codePoint > ' ' && glyph.codePoint < lastKerned; };
    if (left.face != right.face || !isKerned(left) || !isKerned(right)) return 0;
    static std::unordered_map<uint64_t, float> cache;
    auto [entry, isNew] = cache.try_emplace(uint64_t{left.face} << 32 | left.codePoint << 16 | right.codePoint);
    if (isNew) entry->second = MeasureKerning(left, right);
    return entry->second;
}

float Glyphs::CapHeight(Typeface typeface) {
    const Glyph& glyph = Find(typeface, 'H');
    return glyph.bounds.max.y - static_cast<float>(sdfSpread) / sdfFontSize;
}

}   // namespace engine
