#pragma once

#include <span>

#include "platform/graphics/atlas.h"

namespace engine {

class TextLayout;
struct AlphaRegion;

// Colour modulation applied to everything a painter draws.
struct Tint {
    Color color;
    float flash = 0;   // 0 to 1: blend towards flashColor
    Color flashColor;
    float glow = 0;   // 0: alpha blending, 1: additive

    // Combines this tint with that of the enclosing group.
    Tint CombinedWith(const Tint& outer) const;
};

enum class FillMode : uint8_t { Full, FromLeft, FromRight, FromBottom, FromTop, Clockwise, CounterClockwise };

// The drawing interface for visuals. Positions are local to the visual's node; the renderer sets transform and tint
// before each Paint.
class Painter {
public:
    Matrix transform;
    Tint tint;

    // Makes the following positions world space.
    void UseWorldSpace() { transform = {.origin = shakeOffset}; }

    // Draws at its natural size, with its pivot at the origin.
    void Draw(const AtlasRegion& region) { Draw(region, region.bounds); }
    // Stretches it over the rect; a nine-slice keeps its borders. Radial fills start at the top.
    void Draw(const AtlasRegion& region, Rect rect, FillMode fill = FillMode::Full, float amount = 1);
    // Tiles it from the rect's bottom left corner. `scroll` is in tiles.
    void DrawTiled(const AtlasRegion& region, Rect rect, Vec2 scroll = {});
    void DrawText(const TextLayout& text, Vec2 topLeft);   // including its outline

    void FillRect(Rect rect);
    void DrawLight(Vec2 center, float radius);   // fades out from the centre

    // A vertex of a triangle strip. Without a region the strip is drawn in plain colour.
    struct StripVertex {
        Vec2 position;
        Vec2 uv;            // 0 to 1 within the region, from the top left
        Color color = {};   // multiplies the tint
    };
    void DrawStrip(const AtlasRegion* region, std::span<const StripVertex> strip);
    // An antialiased strip; uv.y runs from 0 to 1 across it. With width 0 it fades out from the centre line.
    void DrawRibbon(std::span<const StripVertex> strip, float width);

    // Clips drawing to a world-space rect until the next call. Null turns clipping off.
    void SetClip(const Rect* rect);
    const Rect* Clip() const { return clip; }

    float clipFade = 0;   // world units below the clip's top edge over which drawing fades in

    // Screen pixels per local unit.
    float PixelsPerUnit() const;

private:
    friend class Renderer;
    struct Material;

    void HideWhatIsCovered(Rect opaque) const;
    void AddRect(const Material& material, Rect rect, Rect uv);
    void AddQuad(const Material& material, const Vec2 (&positions)[4], const Vec2 (&uvs)[4]);
    void AddStrip(const Material& material, std::span<const StripVertex> strip);
    void DrawSliced(const AtlasRegion& region, Rect rect);
    void DrawSector(const Material& material, Rect rect, float amount, bool clockwise);
    Material SdfMaterial(const AlphaRegion& region, float pixels) const;
    Material AlphaMaterial(const AlphaRegion& region) const;

    Vec2 shakeOffset;   // camera shake; zero on a canvas
    const Rect* clip = nullptr;
};

}   // namespace engine
