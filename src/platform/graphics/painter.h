#pragma once

#include <span>

#include "platform/graphics/atlas.h"

class TextLayout;

// How the texels of what is drawn come out.
struct Ink {
    Color color;
    float flash = 0;   // how much of the flash's colour covers them
    Color flashColor;
    float glow = 0;   // 1: light that is added to what lies behind
};

enum class Fill : uint8_t { Whole, FromLeft, FromRight, FromBottom, FromTop, Clockwise, CounterClockwise };

// What a visual draws with. Places are seen from its node; the view sets place and ink before each Paint.
class Painter {
public:
    Matrix place;
    Ink ink;

    // Where its drawing has it.
    void Draw(const Picture& picture) { Draw(picture, picture.bounds); }
    // Stretched over the box; a nine-slice keeps its borders. Circles begin at the top.
    void Draw(const Picture& picture, Box box, Fill fill = Fill::Whole, float share = 1);
    // Again and again from the box's lower left corner, moved on by a part of the picture.
    void DrawTiled(const Picture& picture, Box box, Vec2 moved = {});
    void DrawText(const TextLayout& text, Vec2 upperLeft);

    void FillBox(Box box);
    void FillCircle(Vec2 middle, float radius);
    void DrawLine(Vec2 from, Vec2 to, float width);

    // Any shape: triangles between each three neighbours. Without a picture it is solid.
    struct Corner {
        Vec2 place;
        Vec2 texture;       // shares of the picture, 0 to 1 from the upper left
        Color color = {};   // times the ink's
    };
    void DrawStrip(const Picture* picture, std::span<const Corner> corners);
};
