#pragma once

#include <span>

#include "platform/graphics/atlas.h"

namespace engine {

class TextLayout;
struct Stencil;

// Colour modulation applied to everything a painter draws.
struct Ink {
    Color color;
    float flash = 0;   // 0 to 1: blend towards flashColor
    Color flashColor;
    float glow = 0;   // 0: alpha blending, 1: additive

    // Combines this tint with that of the enclosing group.
    Ink Within(const Ink& outer) const;
};

enum class Fill : uint8_t { Whole, FromLeft, FromRight, FromBottom, FromTop, Clockwise, CounterClockwise };

// The drawing interface for visuals. Positions are local to the visual's node; the renderer sets transform and tint
// before each Paint.
class Painter {
public:
    Matrix place;
    Ink ink;

    // Makes the following positions world space.
    void StandInWorld() { place = {.origin = shift}; }

    // Draws at its natural size, with its pivot at the origin.
    void Draw(const Picture& region) { Draw(region, region.bounds); }
    // Stretches it over the rect; a nine-slice keeps its borders. Radial fills start at the top.
    void Draw(const Picture& region, Box rect, Fill fill = Fill::Whole, float amount = 1);
    // Tiles it from the rect's bottom left corner. `scroll` is in tiles.
    void DrawTiled(const Picture& region, Box rect, Vec2 scroll = {});
    void DrawText(const TextLayout& text, Vec2 topLeft);   // including its outline

    void FillBox(Box rect);
    void FillCircle(Vec2 center, float radius);
    void DrawLine(Vec2 from, Vec2 to, float width);
    void DrawLight(Vec2 center, float radius);   // fades out from the centre

    // A vertex of a triangle strip. Without a region the strip is drawn in plain colour.
    struct Corner {
        Vec2 place;
        Vec2 texture;       // 0 to 1 within the region, from the top left
        Color color = {};   // multiplies the tint
    };
    void DrawStrip(const Picture* region, std::span<const Corner> strip);
    // An antialiased strip; uv.y runs from 0 to 1 across it. With width 0 it fades out from the centre line.
    void DrawBand(std::span<const Corner> strip, float width);

    // Clips drawing to a world-space rect until the next call. Null turns clipping off.
    void SetClip(const Box* rect);
    const Box* Clip() const { return clip; }

    // Screen pixels per local unit.
    float PixelsPerUnit() const;

private:
    friend class View;
    struct Source;

    void Quad(const Source& material, Box rect, Box uv);
    void Piece(const Source& material, const Vec2 (&positions)[4], const Vec2 (&uvs)[4]);
    void Strip(const Source& material, std::span<const Corner> strip);
    void DrawSliced(const Source& material, const Picture& region, Box rect);
    void DrawSector(const Source& material, Box rect, float amount, bool clockwise);
    Source Field(const Stencil& region, float pixels) const;
    Source Strength(const Stencil& region) const;

    Vec2 shift;   // camera shake; zero on a canvas
    const Box* clip = nullptr;
};

}   // namespace engine
