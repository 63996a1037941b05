#include "platform/graphics/painter.h"

#include <array>
#include <bit>

#include "platform/graphics/batch.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/glyphs.h"
#include "platform/graphics/pages.h"
#include "platform/graphics/text_layout.h"
#include "platform/graphics/window.h"

namespace engine {

namespace {

uint32_t Pack(float red, float green, float blue, float alpha) {
    auto toByte = [](float value) { return static_cast<uint32_t>(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f); };
    return toByte(red) | toByte(green) << 8 | toByte(blue) << 16 | toByte(alpha) << 24;
}

// The vertex colour that multiplies the texel.
uint32_t MultiplyColor(const Ink& tint, Color vertexColor) {
    Color color = tint.color * vertexColor;
    float scale = color.alpha * (1 - tint.flash);
    return Pack(color.red * scale, color.green * scale, color.blue * scale, color.alpha * (1 - tint.glow));
}

uint32_t AddColor(const Ink& tint, float alpha) {
    if (tint.flash <= 0) return 0;
    float amount = tint.flash * tint.color.alpha * alpha;
    return Pack(tint.flashColor.red * amount, tint.flashColor.green * amount, tint.flashColor.blue * amount, 0);
}

uint32_t Interpolate(uint32_t from, uint32_t to, float t) {
    uint32_t result = 0;
    for (int shift = 0; shift < 32; shift += 8) {
        float value = Mix(static_cast<float>(from >> shift & 255), static_cast<float>(to >> shift & 255), t);
        result |= static_cast<uint32_t>(value + 0.5f) << shift;
    }
    return result;
}

Vertex Interpolate(const Vertex& from, const Vertex& to, float t) {
    return {Mix(from.place, to.place, t), Mix(from.texture, to.texture, t),
            from.color == to.color ? from.color : Interpolate(from.color, to.color, t),
            from.added == to.added ? from.added : Interpolate(from.added, to.added, t), from.reading};
}

// A convex polygon for Sutherland-Hodgman clipping.
struct Polygon {
    std::array<Vertex, 12> corners;
    size_t count = 0;

    // Keeps the part where the signed `distance` is not positive.
    template <class SignedDistance>
    void Clip(SignedDistance distance) {
        Polygon kept;
        for (size_t index = 0; index < count; ++index) {
            const Vertex &from = corners[index], &to = corners[(index + 1) % count];
            float first = distance(from.place), second = distance(to.place);
            if (first <= 0) kept.corners[kept.count++] = from;
            if (first * second < 0) kept.corners[kept.count++] = Interpolate(from, to, first / (first - second));
        }
        *this = kept;
    }
};

void AddClipped(const Vertex (&vertices)[4], const Box& clip) {
    Box bounds{vertices[0].place, vertices[0].place};
    for (const Vertex& vertex : vertices) {
        bounds.min = {std::min(bounds.min.x, vertex.place.x), std::min(bounds.min.y, vertex.place.y)};
        bounds.max = {std::max(bounds.max.x, vertex.place.x), std::max(bounds.max.y, vertex.place.y)};
    }
    if (!bounds.Touches(clip)) return;
    if (clip.Contains(bounds.min) && clip.Contains(bounds.max)) {
        std::copy(std::begin(vertices), std::end(vertices), Batch::Add());
        return;
    }
    Polygon polygon;
    std::copy(std::begin(vertices), std::end(vertices), polygon.corners.begin());
    polygon.count = 4;
    polygon.Clip([&](Vec2 point) { return clip.min.x - point.x; });
    polygon.Clip([&](Vec2 point) { return point.x - clip.max.x; });
    polygon.Clip([&](Vec2 point) { return clip.min.y - point.y; });
    polygon.Clip([&](Vec2 point) { return point.y - clip.max.y; });
    // A triangle fan, two triangles per quad.
    for (size_t corner = 1; corner + 1 < polygon.count; corner += 2) {
        Vertex* quad = Batch::Add();
        quad[0] = polygon.corners[0];
        quad[1] = polygon.corners[corner];
        quad[2] = polygon.corners[corner + 1];
        quad[3] = polygon.corners[std::min(corner + 2, polygon.count - 1)];
    }
}

Vec2 PointIn(const Box& rect, Vec2 fraction) { return rect.min + rect.Size() * fraction; }

}   // namespace

Ink Ink::Within(const Ink& outer) const {
    Ink combined;
    combined.color = color * outer.color;
    combined.glow = 1 - (1 - glow) * (1 - outer.glow);
    combined.flash = 1 - (1 - flash) * (1 - outer.flash);
    if (combined.flash > 0) combined.flashColor = Mix(flashColor, outer.flashColor, outer.flash / combined.flash);
    return combined;
}

// State shared by all vertices of one drawing operation.
struct Painter::Source {
    Box uvRect;   // the region within the texture
    uint32_t color, addColor, sampleMode;

    Source(const Painter& painter, uint32_t texture, Box uvRect, Reading mode = {})
        : uvRect(uvRect), color(MultiplyColor(painter.ink, {})), addColor(AddColor(painter.ink, 1)) {
        mode.unit = Batch::UnitOf(texture);
        sampleMode = std::bit_cast<uint32_t>(mode);
    }
    Source(const Painter& painter, const Picture& region)
        : Source(painter, Pages::TextureOf(region.page), region.texture) {}
};

// For an SDF shape that measures `pixels` from edge to centre. The edge is antialiased over one pixel, on the inside.
Painter::Source Painter::Field(const Stencil& region, float pixels) const {
    float sharpness = std::clamp(pixels, 0.5f, sharpestField);
    Reading mode;
    mode.sharpness = static_cast<uint8_t>(sharpness * 4 + 0.5f);
    mode.threshold = static_cast<uint8_t>(std::min(0.5f / sharpness, 1.0f) * 255 + 0.5f);
    return {*this, region.texture, region.place, mode};
}

// Uses the texture's alpha directly as opacity.
Painter::Source Painter::Strength(const Stencil& region) const {
    return {*this, region.texture, region.place, {.threshold = 128, .sharpness = 4}};
}

float Painter::PixelsPerUnit() const {
    return std::sqrt(std::abs(Cross(place.right, place.up))) * Window::Size().y / Camera::Size().y;
}

void Painter::SetClip(const Box* rect) { clip = rect; }

void Painter::Piece(const Source& material, const Vec2 (&positions)[4], const Vec2 (&uvs)[4]) {
    auto fill = [&](Vertex* vertices) {
        for (int corner = 0; corner < 4; ++corner) {
            vertices[corner] = {positions[corner], uvs[corner], material.color, material.addColor, material.sampleMode};
        }
    };
    if (!clip) return fill(Batch::Add());
    Vertex vertices[4];
    fill(vertices);
    AddClipped(vertices, *clip);
}

// `uv` is 0 to 1 within the region.
void Painter::Quad(const Source& material, Box rect, Box uv) {
    Vec2 topLeft = place * Vec2{rect.min.x, rect.max.y};
    Vec2 right = place.right * (rect.max.x - rect.min.x), down = place.up * (rect.min.y - rect.max.y);
    Vec2 min = PointIn(material.uvRect, uv.min), max = PointIn(material.uvRect, uv.max);
    Piece(material, {topLeft, topLeft + right, topLeft + right + down, topLeft + down},
          {min, {max.x, min.y}, max, {min.x, max.y}});
}

void Painter::Draw(const Picture& region, Box rect, Fill fill, float amount) {
    Source material(*this, region);
    const Picture::Borders& borders = region.borders;
    if (fill != Fill::Whole) {
        amount = std::clamp(amount, 0.0f, 1.0f);
        if (amount <= 0) return;
    }
    Vec2 size = rect.Size();
    switch (fill) {
        case Fill::Whole:
            if (borders.left + borders.top + borders.right + borders.bottom > 0) DrawSliced(material, region, rect);
            else Quad(material, rect, {{0, 0}, {1, 1}});
            break;
        case Fill::FromLeft:
            Quad(material, {rect.min, {rect.min.x + size.x * amount, rect.max.y}}, {{0, 0}, {amount, 1}});
            break;
        case Fill::FromRight:
            Quad(material, {{rect.max.x - size.x * amount, rect.min.y}, rect.max}, {{1 - amount, 0}, {1, 1}});
            break;
        case Fill::FromBottom:
            Quad(material, {rect.min, {rect.max.x, rect.min.y + size.y * amount}}, {{0, 1 - amount}, {1, 1}});
            break;
        case Fill::FromTop:
            Quad(material, {{rect.min.x, rect.max.y - size.y * amount}, rect.max}, {{0, 0}, {1, amount}});
            break;
        case Fill::Clockwise: DrawSector(material, rect, amount, true); break;
        case Fill::CounterClockwise: DrawSector(material, rect, amount, false); break;
    }
}

// Nine-slice: corners keep their size, edges stretch along one axis, the centre along both.
void Painter::DrawSliced(const Source& material, const Picture& region, Box rect) {
    const Picture::Borders& borders = region.borders;
    Vec2 naturalSize = region.bounds.Size(), size = rect.Size();
    // Shrink the borders if the rect is too small for them.
    float scaleX = std::min(size.x / std::max(borders.left + borders.right, 1e-6f), 1.0f);
    float scaleY = std::min(size.y / std::max(borders.top + borders.bottom, 1e-6f), 1.0f);
    const float columns[] = {rect.min.x, rect.min.x + borders.left * scaleX, rect.max.x - borders.right * scaleX,
                             rect.max.x};
    const float rows[] = {rect.max.y, rect.max.y - borders.top * scaleY, rect.min.y + borders.bottom * scaleY,
                          rect.min.y};
    const float lefts[] = {0, borders.left / naturalSize.x, 1 - borders.right / naturalSize.x, 1};
    const float tops[] = {0, borders.top / naturalSize.y, 1 - borders.bottom / naturalSize.y, 1};
    for (int row = 0; row < 3; ++row) {
        if (rows[row] <= rows[row + 1]) continue;
        for (int column = 0; column < 3; ++column) {
            if (columns[column] >= columns[column + 1]) continue;
            Quad(material, {{columns[column], rows[row + 1]}, {columns[column + 1], rows[row]}},
                 {{lefts[column], tops[row]}, {lefts[column + 1], tops[row + 1]}});
        }
    }
}

// Radial fill from the top, one quad per quadrant.
void Painter::DrawSector(const Source& material, Box rect, float amount, bool clockwise) {
    // Where a ray from the centre hits the rect's edge, 0 to 1 from the top left.
    auto edge = [&](float turns) {
        Vec2 ray = Vec2{0, -1}.Turned(turns * 360);
        ray = ray / std::max(std::abs(ray.x), std::abs(ray.y)) * 0.5f;
        return Vec2{0.5f + (clockwise ? ray.x : -ray.x), 0.5f + ray.y};
    };
    auto toWorld = [&](Vec2 point) {
        return place * Vec2{rect.min.x + rect.Size().x * point.x, rect.max.y - rect.Size().y * point.y};
    };
    constexpr Vec2 center{0.5f, 0.5f};
    for (float from = 0; from < amount; from += 0.25f) {
        float to = std::min(from + 0.25f, amount);
        Vec2 points[] = {center, edge(from), edge(std::min(from + 0.125f, to)), edge(to)};
        Vec2 positions[4], uvs[4];
        for (int corner = 0; corner < 4; ++corner) {
            positions[corner] = toWorld(points[corner]);
            uvs[corner] = PointIn(material.uvRect, points[corner]);
        }
        Piece(material, positions, uvs);
    }
}

void Painter::DrawTiled(const Picture& region, Box rect, Vec2 scroll) {
    Source material(*this, region);
    Vec2 tile = region.bounds.Size();
    if (tile.x <= 0 || tile.y <= 0) return;
    auto start = [](float offset) { return offset - std::ceil(offset); };   // the first tile starts outside
    for (float y = rect.min.y + start(scroll.y) * tile.y; y < rect.max.y; y += tile.y) {
        for (float x = rect.min.x + start(scroll.x) * tile.x; x < rect.max.x; x += tile.x) {
            Box tileRect{{x, y}, {x + tile.x, y + tile.y}};
            Box clipped{{std::max(x, rect.min.x), std::max(y, rect.min.y)},
                        {std::min(tileRect.max.x, rect.max.x), std::min(tileRect.max.y, rect.max.y)}};
            if (clipped.min.x >= clipped.max.x || clipped.min.y >= clipped.max.y) continue;
            Quad(material, clipped,
                 {{(clipped.min.x - x) / tile.x, (tileRect.max.y - clipped.max.y) / tile.y},
                  {(clipped.max.x - x) / tile.x, (tileRect.max.y - clipped.min.y) / tile.y}});
        }
    }
}

void Painter::FillBox(Box rect) { Quad(Field(Stencils::Solid(), 8), rect, {{0, 0}, {1, 1}}); }

void Painter::FillCircle(Vec2 center, float radius) {
    float pixels = radius * PixelsPerUnit() + 0.5f;
    float extent = radius * pixels / std::max(pixels - 0.5f, 1e-6f);   // extra half pixel for antialiasing
    Quad(Field(Stencils::Disc(), pixels), {center - Vec2{extent, extent}, center + Vec2{extent, extent}},
         {{0, 0}, {1, 1}});
}

void Painter::DrawLight(Vec2 center, float radius) {
    Quad(Strength(Stencils::Light()), {center - Vec2{radius, radius}, center + Vec2{radius, radius}}, {{0, 0}, {1, 1}});
}

void Painter::DrawLine(Vec2 from, Vec2 to, float width) {
    Vec2 along = (to - from).Normalized();
    Vec2 side = Vec2{-along.y, along.x} * (width / 2 + 0.5f / std::max(PixelsPerUnit(), 1e-6f));
    const Corner strip[] = {{from + side, {0, 0}}, {from - side, {0, 1}}, {to + side, {1, 0}}, {to - side, {1, 1}}};
    DrawBand(strip, width);
}

void Painter::DrawBand(std::span<const Corner> strip, float width) {
    const Stencil& ribbon = Stencils::Band();
    Strip(width > 0 ? Field(ribbon, width / 2 * PixelsPerUnit() + 0.5f) : Strength(ribbon), strip);
}

void Painter::DrawStrip(const Picture* region, std::span<const Corner> strip) {
    if (region) Strip({*this, *region}, strip);
    else Strip(Field(Stencils::Solid(), 8), strip);
}

void Painter::Strip(const Source& material, std::span<const Corner> strip) {
    auto vertex = [&](const Corner& corner) {
        bool isWhite = corner.color == Color();
        return Vertex{place * corner.place, PointIn(material.uvRect, corner.texture),
                      isWhite ? material.color : MultiplyColor(ink, corner.color),
                      isWhite ? material.addColor : AddColor(ink, corner.color.alpha), material.sampleMode};
    };
    for (size_t first = 0; first + 2 < strip.size(); first += 2) {
        const Corner& last = strip[std::min(first + 3, strip.size() - 1)];
        Vertex vertices[] = {vertex(strip[first]), vertex(strip[first + 1]), vertex(last), vertex(strip[first + 2])};
        if (clip) AddClipped(vertices, *clip);
        else std::copy(std::begin(vertices), std::end(vertices), Batch::Add());
    }
}

void Painter::DrawText(const TextLayout& text, Vec2 topLeft) {
    // sharpness is the SDF's range in screen pixels; sdfPerEm converts a thickness in ems to a threshold offset.
    constexpr float sdfRange = 2 * Glyphs::reach;
    float size = text.TypeSize();
    float sharpness = std::clamp(sdfRange * size * PixelsPerUnit() / Glyphs::typeSize, 0.25f, sharpestField);
    constexpr float sdfPerEm = Glyphs::typeSize / sdfRange;
    Ink baseTint = ink;
    Glyphs::Prepare(text.Letters());
    auto draw = [&](float outlineWidth, bool colored) {
        for (const TextLayout::Letter& placed : text.Letters()) {
            const Glyph& glyph = *placed.glyph;
            if (glyph.bounds.Size() == Vec2{}) continue;
            const Stencil& sdf = glyph.field;
            float edge = 0.5f - (glyph.thickening + outlineWidth) * sdfPerEm;
            Reading mode;
            mode.sharpness = static_cast<uint8_t>(sharpness * 4 + 0.5f);
            mode.threshold = static_cast<uint8_t>(std::clamp(edge, 0.02f, 1.0f) * 255 + 0.5f);
            if (colored) {
                ink.color = placed.color < 0
                                ? baseTint.color
                                : text.Colors()[static_cast<size_t>(placed.color)].WithAlpha(baseTint.color.alpha);
            }
            Vec2 start = topLeft + placed.place;
            Quad({*this, sdf.texture, sdf.place, mode},
                 {start + glyph.bounds.min * size, start + glyph.bounds.max * size}, {{0, 0}, {1, 1}});
        }
    };
    // Draw all outlines first so that none covers a neighbouring glyph.
    if (text.Outline() > 0) {
        ink.color = text.OutlineColor().WithAlpha(text.OutlineColor().alpha * baseTint.color.alpha);
        draw(text.Outline() / size, false);
    }
    draw(0, true);
    ink = baseTint;
}

}   // namespace engine
