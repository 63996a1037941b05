#include "platform/graphics/painter.h"

#include <array>
#include <bit>

#include "platform/graphics/batch.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/glyphs.h"
#include "platform/graphics/page_cache.h"
#include "platform/graphics/text_layout.h"
#include "platform/graphics/texture.h"
#include "platform/graphics/window.h"

namespace engine {

namespace {

uint32_t Pack(float red, float green, float blue, float alpha) {
    auto toByte = [](float value) { return static_cast<uint32_t>(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f); };
    return toByte(red) | toByte(green) << 8 | toByte(blue) << 16 | toByte(alpha) << 24;
}

// The vertex colour that multiplies the texel.
uint32_t MultiplyColor(const Tint& tint, Color vertexColor) {
    Color color = tint.color * vertexColor;
    float scale = color.alpha * (1 - tint.flash * tint.flashColor.alpha);   // a transparent flash only adds light
    return Pack(color.red * scale, color.green * scale, color.blue * scale, color.alpha * (1 - tint.glow));
}

uint32_t AddColor(const Tint& tint, float alpha) {
    if (tint.flash <= 0) return 0;
    float amount = tint.flash * tint.color.alpha * alpha;
    return Pack(tint.flashColor.red * amount, tint.flashColor.green * amount, tint.flashColor.blue * amount, 0);
}

uint32_t Interpolate(uint32_t from, uint32_t to, float t) {
    uint32_t result = 0;
    for (int shift = 0; shift < 32; shift += 8) {
        float value = Lerp(static_cast<float>(from >> shift & 255), static_cast<float>(to >> shift & 255), t);
        result |= static_cast<uint32_t>(value + 0.5f) << shift;
    }
    return result;
}

Vertex Interpolate(const Vertex& from, const Vertex& to, float t) {
    return {Lerp(from.position, to.position, t), Lerp(from.uv, to.uv, t),
            from.color == to.color ? from.color : Interpolate(from.color, to.color, t),
            from.addColor == to.addColor ? from.addColor : Interpolate(from.addColor, to.addColor, t), from.sampleMode};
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
            float first = distance(from.position), second = distance(to.position);
            if (first <= 0) kept.corners[kept.count++] = from;
            // The same order for both sides of a quad gives an upright one exactly upright parts.
            if (first < 0 && second > 0) kept.corners[kept.count++] = Interpolate(from, to, first / (first - second));
            if (first > 0 && second < 0) kept.corners[kept.count++] = Interpolate(to, from, second / (second - first));
        }
        *this = kept;
    }
};

void AddClipped(const Vertex* vertices, const Rect& clip, float fade) {
    Rect bounds{vertices[0].position, vertices[0].position};
    for (int corner = 1; corner < 4; ++corner) {
        const Vec2 position = vertices[corner].position;
        bounds.min = {std::min(bounds.min.x, position.x), std::min(bounds.min.y, position.y)};
        bounds.max = {std::max(bounds.max.x, position.x), std::max(bounds.max.y, position.y)};
    }
    if (!bounds.Overlaps(clip)) return;
    if (clip.Contains(bounds.min) && clip.Contains(bounds.max + Vec2{0, fade})) {
        std::copy_n(vertices, 4, Batch::AddQuad());
        return;
    }
    Polygon polygon;
    std::copy_n(vertices, 4, polygon.corners.begin());
    polygon.count = 4;
    polygon.Clip([&](Vec2 point) { return clip.min.x - point.x; });
    polygon.Clip([&](Vec2 point) { return point.x - clip.max.x; });
    polygon.Clip([&](Vec2 point) { return clip.min.y - point.y; });
    polygon.Clip([&](Vec2 point) { return point.y - clip.max.y; });
    for (size_t corner = 0; fade > 0 && corner < polygon.count; ++corner) {
        Vertex& vertex = polygon.corners[corner];
        float opacity = std::clamp((clip.max.y - vertex.position.y) / fade, 0.0f, 1.0f);
        vertex.color = Interpolate(0u, vertex.color, opacity);
        vertex.addColor = Interpolate(0u, vertex.addColor, opacity);
    }
    // A triangle fan, two triangles per quad.
    for (size_t corner = 1; corner + 1 < polygon.count; corner += 2) {
        Vertex* quad = Batch::AddQuad();
        quad[0] = polygon.corners[0];
        quad[1] = polygon.corners[corner];
        quad[2] = polygon.corners[corner + 1];
        quad[3] = polygon.corners[std::min(corner + 2, polygon.count - 1)];
    }
}

// White, fading out from the centre.
const Texture& MakeLight() {
    constexpr int size = 128;
    Image image{.width = size, .height = size};
    for (int pixel = 0; pixel < size * size; ++pixel) {
        const Vec2 point = Vec2(pixel % size, pixel / size) / (size - 1) * 2 - Vec2{1, 1};
        const float falloff = std::max(1 - point.Length(), 0.0f);
        const float alpha = falloff * falloff * (1 + 0.6f * falloff) / 1.6f;
        image.pixels.insert(image.pixels.end(), {255, 255, 255, static_cast<uint8_t>(alpha * 255 + 0.5f)});
    }
    return *new Texture(std::move(image));   // lasts as long as the window
}

Vec2 PointIn(const Rect& rect, Vec2 fraction) { return rect.min + rect.Size() * fraction; }

}   // namespace

Tint Tint::CombinedWith(const Tint& outer) const {
    Tint combined;
    combined.color = color * outer.color;
    combined.glow = 1 - (1 - glow) * (1 - outer.glow);
    combined.flash = 1 - (1 - flash) * (1 - outer.flash);
    if (combined.flash > 0) combined.flashColor = Lerp(flashColor, outer.flashColor, outer.flash / combined.flash);
    return combined;
}

// State shared by all vertices of one drawing operation.
struct Painter::Material {
    Rect uvRect;   // the region within the texture
    uint32_t color, addColor, sampleMode;

    Material(const Painter& painter, uint32_t texture, Vec2 textureSize, Rect uvRect, SampleMode mode = {})
        : uvRect(uvRect), color(MultiplyColor(painter.tint, {})), addColor(AddColor(painter.tint, 1)) {
        Batch::UseTexture(texture, textureSize);
        sampleMode = std::bit_cast<uint32_t>(mode);
    }
    Material(const Painter& painter, const AtlasRegion& region)
        : Material(painter, region.texture ? region.texture->Handle() : PageCache::TextureOf(region.page),
                   region.texture ? region.texture->Size() : PageCache::SizeOf(region.page), region.uv) {}
};

// For an SDF shape that measures `pixels` from edge to centre. The edge is antialiased over one pixel, on the inside.
Painter::Material Painter::SdfMaterial(const AlphaRegion& region, float pixels) const {
    float sharpness = std::clamp(pixels, 0.5f, maxSdfSharpness);
    SampleMode mode;
    mode.sharpness = static_cast<uint8_t>(sharpness * 4 + 0.5f);
    mode.threshold = static_cast<uint8_t>(std::min(0.5f / sharpness, 1.0f) * 255 + 0.5f);
    return {*this, region.texture, {}, region.uv, mode};
}

// Uses the texture's alpha directly as opacity.
Painter::Material Painter::AlphaMaterial(const AlphaRegion& region) const {
    return {*this, region.texture, {}, region.uv, {.threshold = 128, .sharpness = 4}};
}

float Painter::PixelsPerUnit() const {
    return std::sqrt(std::abs(Cross(transform.right, transform.up))) * Window::Size().y / Camera::Size().y;
}

void Painter::SetClip(const Rect* rect) { clip = rect; }

void Painter::AddQuad(const Material& material, const Vec2 (&positions)[4], const Vec2 (&uvs)[4]) {
    auto fill = [&](Vertex* vertices) {
        for (int corner = 0; corner < 4; ++corner) {
            vertices[corner] = {positions[corner], uvs[corner], material.color, material.addColor, material.sampleMode};
        }
    };
    if (!clip) return fill(Batch::AddQuad());
    Vertex vertices[4];
    fill(vertices);
    AddClipped(vertices, *clip, clipFade);
}

// `uv` is 0 to 1 within the region.
void Painter::AddRect(const Material& material, Rect rect, Rect uv) {
    Vec2 topLeft = transform * Vec2{rect.min.x, rect.max.y};
    Vec2 right = transform.right * (rect.max.x - rect.min.x), down = transform.up * (rect.min.y - rect.max.y);
    Vec2 min = PointIn(material.uvRect, uv.min), max = PointIn(material.uvRect, uv.max);
    AddQuad(material, {topLeft, topLeft + right, topLeft + right + down, topLeft + down},
            {min, {max.x, min.y}, max, {min.x, max.y}});
}

// Call before drawing an opaque rect. What lies behind it needn't be drawn, which matters most for the popups of a machine
// without a graphics card.
void Painter::HideWhatIsCovered(Rect opaque) const {
    if (clip || tint.color.alpha < 1 || tint.glow > 0) return;
    if (transform.right.x <= 0 || transform.right.y != 0 || transform.up.x != 0 || transform.up.y <= 0) return;
    constexpr float worthwhile = 0.1f;   // screens
    const Rect covered{transform * opaque.min, transform * opaque.max};
    const Vec2 half = Camera::Size() * 0.5f, size = covered.Size();
    if (size.x * size.y < worthwhile * 4 * half.x * half.y) return;
    const Rect above{{-half.x, covered.max.y}, half}, below{-half, {half.x, covered.min.y}};
    const Rect left{{-half.x, covered.min.y}, {covered.min.x, covered.max.y}};
    const Rect right{{covered.max.x, covered.min.y}, {half.x, covered.max.y}};
    Batch::Replace([&](const Vertex* quad) {
        for (const Rect& visible : {above, below, left, right}) AddClipped(quad, visible, 0);
    });
}

void Painter::Draw(const AtlasRegion& region, Rect rect, FillMode fill, float amount) {
    const AtlasRegion::Borders& borders = region.borders;
    if (fill == FillMode::Full && borders.left + borders.top + borders.right + borders.bottom > 0)
        return DrawSliced(region, rect);
    if (region.opaque && fill == FillMode::Full) HideWhatIsCovered(rect);
    Material material(*this, region);
    if (fill != FillMode::Full) {
        amount = std::clamp(amount, 0.0f, 1.0f);
        if (amount <= 0) return;
    }
    Vec2 size = rect.Size();
    switch (fill) {
        case FillMode::Full: AddRect(material, rect, {{0, 0}, {1, 1}}); break;
        case FillMode::FromLeft:
            AddRect(material, {rect.min, {rect.min.x + size.x * amount, rect.max.y}}, {{0, 0}, {amount, 1}});
            break;
        case FillMode::FromRight:
            AddRect(material, {{rect.max.x - size.x * amount, rect.min.y}, rect.max}, {{1 - amount, 0}, {1, 1}});
            break;
        case FillMode::FromBottom:
            AddRect(material, {rect.min, {rect.max.x, rect.min.y + size.y * amount}}, {{0, 1 - amount}, {1, 1}});
            break;
        case FillMode::FromTop:
            AddRect(material, {{rect.min.x, rect.max.y - size.y * amount}, rect.max}, {{0, 0}, {1, amount}});
            break;
        case FillMode::Clockwise: DrawSector(material, rect, amount, true); break;
        case FillMode::CounterClockwise: DrawSector(material, rect, amount, false); break;
    }
}

// Nine-slice: corners keep their size, edges stretch along one axis, the centre along both.
void Painter::DrawSliced(const AtlasRegion& region, Rect rect) {
    const AtlasRegion::Borders& borders = region.borders;
    Vec2 naturalSize = region.bounds.Size(), size = rect.Size();
    // Shrink the borders if the rect is too small for them.
    float scaleX = std::min(size.x / std::max(borders.left + borders.right, 1e-6f), 1.0f);
    float scaleY = std::min(size.y / std::max(borders.top + borders.bottom, 1e-6f), 1.0f);
    const float columns[] = {rect.min.x, rect.min.x + borders.left * scaleX, rect.max.x - borders.right * scaleX,
                             rect.max.x};
    const float rows[] = {rect.max.y, rect.max.y - borders.top * scaleY, rect.min.y + borders.bottom * scaleY,
                          rect.min.y};
    if (region.opaque) HideWhatIsCovered({{rect.min.x, rows[2]}, {rect.max.x, rows[1]}});
    const Material material(*this, region);
    // Between two borders the art is alike from left to right. A narrow centre shows the middle of it: squeezed, its upper
    // and lower edges would be blurred.
    const float surplus = naturalSize.x - borders.left - borders.right - (columns[2] - columns[1]);
    const float hidden = borders.left > 0 && borders.right > 0 ? std::max(surplus / 2, 0.0f) : 0;
    const float lefts[] = {0, (borders.left + hidden) / naturalSize.x, 1 - borders.right / naturalSize.x};
    const float rights[] = {borders.left / naturalSize.x, 1 - (borders.right + hidden) / naturalSize.x, 1};
    const float tops[] = {0, borders.top / naturalSize.y, 1 - borders.bottom / naturalSize.y, 1};
    for (int row = 0; row < 3; ++row) {
        if (rows[row] <= rows[row + 1]) continue;
        for (int column = 0; column < 3; ++column) {
            if (columns[column] >= columns[column + 1]) continue;
            AddRect(material, {{columns[column], rows[row + 1]}, {columns[column + 1], rows[row]}},
                    {{lefts[column], tops[row]}, {rights[column], tops[row + 1]}});
        }
    }
}

// Radial fill from the top, one quad per quadrant.
void Painter::DrawSector(const Material& material, Rect rect, float amount, bool clockwise) {
    // Where a ray from the centre hits the rect's edge, 0 to 1 from the top left.
    auto edge = [&](float turns) {
        Vec2 ray = Vec2{0, -1}.Rotated(turns * 360);
        ray = ray / std::max(std::abs(ray.x), std::abs(ray.y)) * 0.5f;
        return Vec2{0.5f + (clockwise ? ray.x : -ray.x), 0.5f + ray.y};
    };
    auto toWorld = [&](Vec2 point) {
        return transform * Vec2{rect.min.x + rect.Size().x * point.x, rect.max.y - rect.Size().y * point.y};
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
        AddQuad(material, positions, uvs);
    }
}

void Painter::DrawTiled(const AtlasRegion& region, Rect rect, Vec2 scroll) {
    if (region.opaque) HideWhatIsCovered(rect);
    Material material(*this, region);
    Vec2 tile = region.bounds.Size();
    if (tile.x <= 0 || tile.y <= 0) return;
    auto start = [](float offset) { return offset - std::ceil(offset); };   // the first tile starts outside
    for (float y = rect.min.y + start(scroll.y) * tile.y; y < rect.max.y; y += tile.y) {
        for (float x = rect.min.x + start(scroll.x) * tile.x; x < rect.max.x; x += tile.x) {
            Rect tileRect{{x, y}, {x + tile.x, y + tile.y}};
            Rect clipped{{std::max(x, rect.min.x), std::max(y, rect.min.y)},
                         {std::min(tileRect.max.x, rect.max.x), std::min(tileRect.max.y, rect.max.y)}};
            if (clipped.min.x >= clipped.max.x || clipped.min.y >= clipped.max.y) continue;
            AddRect(material, clipped,
                    {{(clipped.min.x - x) / tile.x, (tileRect.max.y - clipped.max.y) / tile.y},
                     {(clipped.max.x - x) / tile.x, (tileRect.max.y - clipped.min.y) / tile.y}});
        }
    }
}

void Painter::FillRect(Rect rect) {
    HideWhatIsCovered(rect);
    AddRect({*this, Batch::noTexture, {}, {}}, rect, {});
}

void Painter::DrawLight(Vec2 center, float radius) {
    static const Texture& light = MakeLight();
    // Measured between the centres of the outermost texels.
    Draw(light.RegionOf(Rect{{}, light.Size()}.Expanded(-0.5f)),
         {center - Vec2{radius, radius}, center + Vec2{radius, radius}});
}

void Painter::DrawRibbon(std::span<const StripVertex> strip, float width) {
    const AlphaRegion ribbon = AlphaAtlas::Ribbon();
    AddStrip(width > 0 ? SdfMaterial(ribbon, width / 2 * PixelsPerUnit() + 0.5f) : AlphaMaterial(ribbon), strip);
}

void Painter::DrawStrip(const AtlasRegion* region, std::span<const StripVertex> strip) {
    if (region) AddStrip({*this, *region}, strip);
    else AddStrip({*this, Batch::noTexture, {}, {}}, strip);
}

void Painter::AddStrip(const Material& material, std::span<const StripVertex> strip) {
    auto vertex = [&](const StripVertex& corner) {
        bool isWhite = corner.color == Color();
        return Vertex{transform * corner.position, PointIn(material.uvRect, corner.uv),
                      isWhite ? material.color : MultiplyColor(tint, corner.color),
                      isWhite ? material.addColor : AddColor(tint, corner.color.alpha), material.sampleMode};
    };
    for (size_t first = 0; first + 2 < strip.size(); first += 2) {
        const StripVertex& last = strip[std::min(first + 3, strip.size() - 1)];
        Vertex vertices[] = {vertex(strip[first]), vertex(strip[first + 1]), vertex(last), vertex(strip[first + 2])};
        if (clip) AddClipped(vertices, *clip, clipFade);
        else std::copy(std::begin(vertices), std::end(vertices), Batch::AddQuad());
    }
}

void Painter::DrawText(const TextLayout& text, Vec2 topLeft) {
    // sharpness is the SDF's range in screen pixels; sdfPerEm converts a thickness in ems to a threshold offset.
    constexpr float sdfRange = 2 * Glyphs::sdfSpread;
    float size = text.FontSize();
    float sharpness = std::clamp(sdfRange * size * PixelsPerUnit() / Glyphs::sdfFontSize, 0.25f, maxSdfSharpness);
    constexpr float sdfPerEm = Glyphs::sdfFontSize / sdfRange;
    Tint baseTint = tint;
    // A long text from somebody else can have more glyphs than fit into memory, but not on the screen.
    const float reach = 2 * size * std::max(transform.right.Length(), transform.up.Length());
    const Rect view = (clip ? *clip : Rect{Camera::Size() * -0.5f, Camera::Size() * 0.5f}).Expanded(reach);
    std::vector<TextLayout::PlacedGlyph> glyphs;
    std::ranges::copy_if(text.PlacedGlyphs(), std::back_inserter(glyphs),
                         [&](const auto& placed) { return view.Contains(transform * (topLeft + placed.position)); });
    Glyphs::Prepare(glyphs);
    auto draw = [&](float outlineWidth, bool colored) {
        for (const TextLayout::PlacedGlyph& placed : glyphs) {
            const Glyph& glyph = *placed.glyph;
            if (glyph.bounds.Size() == Vec2{}) continue;
            const AlphaRegion& sdf = glyph.sdf;
            float edge = 0.5f - (glyph.dilation + outlineWidth) * sdfPerEm;
            SampleMode mode;
            mode.sharpness = static_cast<uint8_t>(sharpness * 4 + 0.5f);
            mode.threshold = static_cast<uint8_t>(std::clamp(edge, 0.02f, 1.0f) * 255 + 0.5f);
            if (colored) {
                tint.color = placed.color < 0
                                 ? baseTint.color
                                 : text.Colors()[static_cast<size_t>(placed.color)].WithAlpha(baseTint.color.alpha);
            }
            Vec2 start = topLeft + placed.position;
            AddRect({*this, sdf.texture, {}, sdf.uv, mode},
                    {start + glyph.bounds.min * size, start + glyph.bounds.max * size}, {{0, 0}, {1, 1}});
        }
    };
    // Draw all outlines first so that none covers a neighbouring glyph.
    if (text.Outline() > 0) {
        tint.color = text.OutlineColor().WithAlpha(text.OutlineColor().alpha * baseTint.color.alpha);
        draw(text.Outline() / size, false);
    }
    draw(0, true);
    tint = baseTint;
}

}   // namespace engine
