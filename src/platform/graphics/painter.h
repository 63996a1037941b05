#pragma once

#include <span>

#include "platform/graphics/atlas.h"

namespace engine {

class TextLayout;
struct Stencil;

// How the texels of what is drawn come out.
struct Ink {
    Color color;
    float flash = 0;   // how much of the flash's colour covers them
    Color flashColor;
    float glow = 0;   // 1: light that is added to what lies behind

    // As part of something that is drawn with an ink of its own.
    Ink Within(const Ink& outer) const;
};

enum class Fill : uint8_t { Whole, FromLeft, FromRight, FromBottom, FromTop, Clockwise, CounterClockwise };

// What a visual draws with. Places are seen from its node; the view sets place and ink before each Paint.
class Painter {
public:
    Matrix place;
    Ink ink;

    // From now on places are those of the world.
    void StandInWorld() { place = {.origin = shift}; }

    // Where its drawing has it.
    void Draw(const Picture& picture) { Draw(picture, picture.bounds); }
    // Stretched over the box; a nine-slice keeps its borders. Circles begin at the top.
    void Draw(const Picture& picture, Box box, Fill fill = Fill::Whole, float share = 1);
    // Again and again from the box's lower left corner, moved by a share of the picture.
    void DrawTiled(const Picture& picture, Box box, Vec2 moved = {});
    void DrawText(const TextLayout& text, Vec2 upperLeft);   // outline and all

    void FillBox(Box box);
    void FillCircle(Vec2 middle, float radius);
    void DrawLine(Vec2 from, Vec2 to, float width);
    void DrawLight(Vec2 middle, float radius);   // brightest in its middle

    // Any shape: triangles between each three neighbours. Without a picture it is solid.
    struct Corner {
        Vec2 place;
        Vec2 texture;       // shares of the picture, 0 to 1 from the upper left
        Color color = {};   // times the ink's
    };
    void DrawStrip(const Picture* picture, std::span<const Corner> corners);
    // With smooth edges: texture.y goes across, from 0 to 1. Without a width it is brightest along its middle.
    void DrawBand(std::span<const Corner> corners, float width);

    // Until the next call nothing is drawn outside of this box, which lies in the world.
    void SetClip(const Box* box);
    const Box* Clip() const { return clip; }

    // How large a unit of the visual is on the screen.
    float PixelsPerUnit() const;

private:
    friend class View;
    struct Source;

    void Quad(const Source& source, Box box, Box texture);
    void Piece(const Source& source, const Vec2 (&places)[4], const Vec2 (&texture)[4]);
    void Strip(const Source& source, std::span<const Corner> corners);
    void DrawSliced(const Source& source, const Picture& picture, Box box);
    void DrawSector(const Source& source, Box box, float share, bool clockwise);
    Source Field(const Stencil& piece, float pixels) const;
    Source Strength(const Stencil& piece) const;

    Vec2 shift;   // of the world, by the camera's shaking
    const Box* clip = nullptr;
};

}   // namespace engine
