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
    auto part = [](float share) { return static_cast<uint32_t>(std::clamp(share, 0.0f, 1.0f) * 255 + 0.5f); };
    return part(red) | part(green) << 8 | part(blue) << 16 | part(alpha) << 24;
}

// What a vertex multiplies its texel with.
uint32_t Multiplied(const Ink& ink, Color corner) {
    Color color = ink.color * corner;
    float own = color.alpha * (1 - ink.flash);
    return Pack(color.red * own, color.green * own, color.blue * own, color.alpha * (1 - ink.glow));
}

uint32_t Added(const Ink& ink, float alpha) {
    if (ink.flash <= 0) return 0;
    float share = ink.flash * ink.color.alpha * alpha;
    return Pack(ink.flashColor.red * share, ink.flashColor.green * share, ink.flashColor.blue * share, 0);
}

uint32_t Between(uint32_t from, uint32_t to, float share) {
    uint32_t mixed = 0;
    for (int shift = 0; shift < 32; shift += 8) {
        float value = Mix(static_cast<float>(from >> shift & 255), static_cast<float>(to >> shift & 255), share);
        mixed |= static_cast<uint32_t>(value + 0.5f) << shift;
    }
    return mixed;
}

Vertex Between(const Vertex& from, const Vertex& to, float share) {
    return {Mix(from.place, to.place, share), Mix(from.texture, to.texture, share),
            from.color == to.color ? from.color : Between(from.color, to.color, share),
            from.added == to.added ? from.added : Between(from.added, to.added, share), from.reading};
}

// A convex shape that is cut along lines.
struct Shape {
    std::array<Vertex, 12> corners;
    size_t count = 0;

    // Keeps what lies on the side on which `beyond` isn't positive.
    template <class Beyond>
    void Cut(Beyond beyond) {
        Shape left;
        for (size_t index = 0; index < count; ++index) {
            const Vertex &from = corners[index], &to = corners[(index + 1) % count];
            float first = beyond(from.place), second = beyond(to.place);
            if (first <= 0) left.corners[left.count++] = from;
            if (first * second < 0) left.corners[left.count++] = Between(from, to, first / (first - second));
        }
        *this = left;
    }
};

void AddClipped(const Vertex (&vertices)[4], const Box& clip) {
    Box around{vertices[0].place, vertices[0].place};
    for (const Vertex& vertex : vertices) {
        around.min = {std::min(around.min.x, vertex.place.x), std::min(around.min.y, vertex.place.y)};
        around.max = {std::max(around.max.x, vertex.place.x), std::max(around.max.y, vertex.place.y)};
    }
    if (!around.Touches(clip)) return;
    if (clip.Contains(around.min) && clip.Contains(around.max)) {
        std::copy(std::begin(vertices), std::end(vertices), Batch::Add());
        return;
    }
    Shape shape;
    std::copy(std::begin(vertices), std::end(vertices), shape.corners.begin());
    shape.count = 4;
    shape.Cut([&](Vec2 place) { return clip.min.x - place.x; });
    shape.Cut([&](Vec2 place) { return place.x - clip.max.x; });
    shape.Cut([&](Vec2 place) { return clip.min.y - place.y; });
    shape.Cut([&](Vec2 place) { return place.y - clip.max.y; });
    // Fans out from its first corner, two triangles at a time.
    for (size_t corner = 1; corner + 1 < shape.count; corner += 2) {
        Vertex* added = Batch::Add();
        added[0] = shape.corners[0];
        added[1] = shape.corners[corner];
        added[2] = shape.corners[corner + 1];
        added[3] = shape.corners[std::min(corner + 2, shape.count - 1)];
    }
}

Vec2 Within(const Box& box, Vec2 share) { return box.min + box.Size() * share; }

}   // namespace

Ink Ink::Within(const Ink& outer) const {
    Ink both;
    both.color = color * outer.color;
    both.glow = 1 - (1 - glow) * (1 - outer.glow);
    both.flash = 1 - (1 - flash) * (1 - outer.flash);
    if (both.flash > 0) both.flashColor = Mix(flashColor, outer.flashColor, outer.flash / both.flash);
    return both;
}

// What the vertices of one call have in common.
struct Painter::Source {
    Box page;   // where in the texture the picture lies
    uint32_t color, added, reading;

    Source(const Painter& painter, uint32_t texture, Box page, Reading how = {})
        : page(page), color(Multiplied(painter.ink, {})), added(Added(painter.ink, 1)) {
        how.unit = Batch::UnitOf(texture);
        reading = std::bit_cast<uint32_t>(how);
    }
    Source(const Painter& painter, const Picture& picture)
        : Source(painter, Pages::TextureOf(picture.page), picture.texture) {}
};

// A shape that is so many pixels thick from its edge to its middle. The edge is soft over one pixel, all of it inside.
Painter::Source Painter::Field(const Stencil& piece, float pixels) const {
    float sharpness = std::clamp(pixels, 0.5f, sharpestField);
    Reading how;
    how.sharpness = static_cast<uint8_t>(sharpness * 4 + 0.5f);
    how.threshold = static_cast<uint8_t>(std::min(0.5f / sharpness, 1.0f) * 255 + 0.5f);
    return {*this, piece.texture, piece.place, how};
}

// As strong as it says.
Painter::Source Painter::Strength(const Stencil& piece) const {
    return {*this, piece.texture, piece.place, {.threshold = 128, .sharpness = 4}};
}

float Painter::PixelsPerUnit() const {
    return std::sqrt(std::abs(Cross(place.right, place.up))) * Window::Size().y / Camera::Size().y;
}

void Painter::SetClip(const Box* box) { clip = box; }

void Painter::Piece(const Source& source, const Vec2 (&places)[4], const Vec2 (&texture)[4]) {
    auto fill = [&](Vertex* vertices) {
        for (int corner = 0; corner < 4; ++corner) {
            vertices[corner] = {places[corner], texture[corner], source.color, source.added, source.reading};
        }
    };
    if (!clip) return fill(Batch::Add());
    Vertex vertices[4];
    fill(vertices);
    AddClipped(vertices, *clip);
}

// `texture` counts in shares of the picture.
void Painter::Quad(const Source& source, Box box, Box texture) {
    Vec2 upperLeft = place * Vec2{box.min.x, box.max.y};
    Vec2 right = place.right * (box.max.x - box.min.x), down = place.up * (box.min.y - box.max.y);
    Vec2 min = Within(source.page, texture.min), max = Within(source.page, texture.max);
    Piece(source, {upperLeft, upperLeft + right, upperLeft + right + down, upperLeft + down},
          {min, {max.x, min.y}, max, {min.x, max.y}});
}

void Painter::Draw(const Picture& picture, Box box, Fill fill, float share) {
    Source source(*this, picture);
    const Picture::Borders& borders = picture.borders;
    if (fill != Fill::Whole) {
        share = std::clamp(share, 0.0f, 1.0f);
        if (share <= 0) return;
    }
    Vec2 size = box.Size();
    switch (fill) {
        case Fill::Whole:
            if (borders.left + borders.top + borders.right + borders.bottom > 0) DrawSliced(source, picture, box);
            else Quad(source, box, {{0, 0}, {1, 1}});
            break;
        case Fill::FromLeft:
            Quad(source, {box.min, {box.min.x + size.x * share, box.max.y}}, {{0, 0}, {share, 1}});
            break;
        case Fill::FromRight:
            Quad(source, {{box.max.x - size.x * share, box.min.y}, box.max}, {{1 - share, 0}, {1, 1}});
            break;
        case Fill::FromBottom:
            Quad(source, {box.min, {box.max.x, box.min.y + size.y * share}}, {{0, 1 - share}, {1, 1}});
            break;
        case Fill::FromTop:
            Quad(source, {{box.min.x, box.max.y - size.y * share}, box.max}, {{0, 0}, {1, share}});
            break;
        case Fill::Clockwise: DrawSector(source, box, share, true); break;
        case Fill::CounterClockwise: DrawSector(source, box, share, false); break;
    }
}

// Corners keep their size, sides are stretched along, the middle both ways.
void Painter::DrawSliced(const Source& source, const Picture& picture, Box box) {
    const Picture::Borders& borders = picture.borders;
    Vec2 own = picture.bounds.Size(), size = box.Size();
    // A box without room for both borders gets them smaller.
    float across = std::min(size.x / std::max(borders.left + borders.right, 1e-6f), 1.0f);
    float along = std::min(size.y / std::max(borders.top + borders.bottom, 1e-6f), 1.0f);
    const float columns[] = {box.min.x, box.min.x + borders.left * across, box.max.x - borders.right * across,
                             box.max.x};
    const float rows[] = {box.max.y, box.max.y - borders.top * along, box.min.y + borders.bottom * along, box.min.y};
    const float lefts[] = {0, borders.left / own.x, 1 - borders.right / own.x, 1};
    const float tops[] = {0, borders.top / own.y, 1 - borders.bottom / own.y, 1};
    for (int row = 0; row < 3; ++row) {
        if (rows[row] <= rows[row + 1]) continue;
        for (int column = 0; column < 3; ++column) {
            if (columns[column] >= columns[column + 1]) continue;
            Quad(source, {{columns[column], rows[row + 1]}, {columns[column + 1], rows[row]}},
                 {{lefts[column], tops[row]}, {lefts[column + 1], tops[row + 1]}});
        }
    }
}

// From the top round the middle, in pieces that each have one corner of the box or none.
void Painter::DrawSector(const Source& source, Box box, float share, bool clockwise) {
    // Where the hand of a clock meets the box's edge, in shares from the upper left.
    auto edge = [&](float turn) {
        Vec2 hand = Vec2{0, -1}.Turned(turn * 360);
        hand = hand / std::max(std::abs(hand.x), std::abs(hand.y)) * 0.5f;
        return Vec2{0.5f + (clockwise ? hand.x : -hand.x), 0.5f + hand.y};
    };
    auto toBox = [&](Vec2 share) {
        return place * Vec2{box.min.x + box.Size().x * share.x, box.max.y - box.Size().y * share.y};
    };
    constexpr Vec2 middle{0.5f, 0.5f};
    for (float from = 0; from < share; from += 0.25f) {
        float to = std::min(from + 0.25f, share);
        Vec2 shares[] = {middle, edge(from), edge(std::min(from + 0.125f, to)), edge(to)};
        Vec2 places[4], texture[4];
        for (int corner = 0; corner < 4; ++corner) {
            places[corner] = toBox(shares[corner]);
            texture[corner] = Within(source.page, shares[corner]);
        }
        Piece(source, places, texture);
    }
}

void Painter::DrawTiled(const Picture& picture, Box box, Vec2 moved) {
    Source source(*this, picture);
    Vec2 tile = picture.bounds.Size();
    if (tile.x <= 0 || tile.y <= 0) return;
    auto start = [](float share) { return share - std::ceil(share); };   // the first tile begins outside
    for (float y = box.min.y + start(moved.y) * tile.y; y < box.max.y; y += tile.y) {
        for (float x = box.min.x + start(moved.x) * tile.x; x < box.max.x; x += tile.x) {
            Box whole{{x, y}, {x + tile.x, y + tile.y}};
            Box seen{{std::max(x, box.min.x), std::max(y, box.min.y)},
                     {std::min(whole.max.x, box.max.x), std::min(whole.max.y, box.max.y)}};
            if (seen.min.x >= seen.max.x || seen.min.y >= seen.max.y) continue;
            Quad(source, seen,
                 {{(seen.min.x - x) / tile.x, (whole.max.y - seen.max.y) / tile.y},
                  {(seen.max.x - x) / tile.x, (whole.max.y - seen.min.y) / tile.y}});
        }
    }
}

void Painter::FillBox(Box box) { Quad(Field(Stencils::Solid(), 8), box, {{0, 0}, {1, 1}}); }

void Painter::FillCircle(Vec2 middle, float radius) {
    float pixels = radius * PixelsPerUnit() + 0.5f;
    float reach = radius * pixels / std::max(pixels - 0.5f, 1e-6f);   // half a pixel more, for the soft edge
    Quad(Field(Stencils::Disc(), pixels), {middle - Vec2{reach, reach}, middle + Vec2{reach, reach}}, {{0, 0}, {1, 1}});
}

void Painter::DrawLight(Vec2 middle, float radius) {
    Quad(Strength(Stencils::Light()), {middle - Vec2{radius, radius}, middle + Vec2{radius, radius}}, {{0, 0}, {1, 1}});
}

void Painter::DrawLine(Vec2 from, Vec2 to, float width) {
    Vec2 along = (to - from).Normalized();
    Vec2 side = Vec2{-along.y, along.x} * (width / 2 + 0.5f / std::max(PixelsPerUnit(), 1e-6f));
    const Corner corners[] = {{from + side, {0, 0}}, {from - side, {0, 1}}, {to + side, {1, 0}}, {to - side, {1, 1}}};
    DrawBand(corners, width);
}

void Painter::DrawBand(std::span<const Corner> corners, float width) {
    const Stencil& band = Stencils::Band();
    Strip(width > 0 ? Field(band, width / 2 * PixelsPerUnit() + 0.5f) : Strength(band), corners);
}

void Painter::DrawStrip(const Picture* picture, std::span<const Corner> corners) {
    if (picture) Strip({*this, *picture}, corners);
    else Strip(Field(Stencils::Solid(), 8), corners);
}

void Painter::Strip(const Source& source, std::span<const Corner> corners) {
    auto vertex = [&](const Corner& corner) {
        bool plain = corner.color == Color();
        return Vertex{place * corner.place, Within(source.page, corner.texture),
                      plain ? source.color : Multiplied(ink, corner.color),
                      plain ? source.added : Added(ink, corner.color.alpha), source.reading};
    };
    for (size_t first = 0; first + 2 < corners.size(); first += 2) {
        const Corner& last = corners[std::min(first + 3, corners.size() - 1)];
        Vertex vertices[] = {vertex(corners[first]), vertex(corners[first + 1]), vertex(last),
                             vertex(corners[first + 2])};
        if (clip) AddClipped(vertices, *clip);
        else std::copy(std::begin(vertices), std::end(vertices), Batch::Add());
    }
}

void Painter::DrawText(const TextLayout& text, Vec2 upperLeft) {
    // How much a field changes across one pixel, and by how much its edge moves for a thickness of the whole type.
    constexpr float fieldWidth = 2 * Glyphs::reach;
    float size = text.TypeSize();
    float sharpness = std::clamp(fieldWidth * size * PixelsPerUnit() / Glyphs::typeSize, 0.25f, sharpestField);
    constexpr float perSize = Glyphs::typeSize / fieldWidth;
    Ink whole = ink;
    Glyphs::Prepare(text.Letters());
    auto draw = [&](float grown, bool colored) {
        for (const TextLayout::Letter& letter : text.Letters()) {
            const Glyph& glyph = *letter.glyph;
            if (glyph.bounds.Size() == Vec2{}) continue;
            const Stencil& field = glyph.field;
            float edge = 0.5f - (glyph.thickening + grown) * perSize;
            Reading how;
            how.sharpness = static_cast<uint8_t>(sharpness * 4 + 0.5f);
            how.threshold = static_cast<uint8_t>(std::clamp(edge, 0.02f, 1.0f) * 255 + 0.5f);
            if (colored) {
                ink.color = letter.color < 0
                                ? whole.color
                                : text.Colors()[static_cast<size_t>(letter.color)].WithAlpha(whole.color.alpha);
            }
            Vec2 start = upperLeft + letter.place;
            Quad({*this, field.texture, field.place, how},
                 {start + glyph.bounds.min * size, start + glyph.bounds.max * size}, {{0, 0}, {1, 1}});
        }
    };
    // All outlines first, or one letter's would lie on its neighbour.
    if (text.Outline() > 0) {
        ink.color = text.OutlineColor().WithAlpha(text.OutlineColor().alpha * whole.color.alpha);
        draw(text.Outline() / size, false);
    }
    draw(0, true);
    ink = whole;
}

}   // namespace engine
