#pragma once

#include <array>
#include <cstdint>

#include "platform/graphics/painter.h"

namespace engine {

// One corner of what is drawn, as the graphics processor reads it.
struct Vertex {
    Vec2 place;         // in the world
    Vec2 texture;       // shares of the page
    uint32_t color;     // multiplies the texel: red, green, blue, alpha, with the alpha in all of them
    uint32_t added;     // red, green, blue, as strong as the texel's alpha
    uint32_t reading;   // how the texel is read; see Reading
};

// Pictures are taken as they are. Fields hold a distance in their alpha: from the given one inwards they are solid.
struct Reading {
    uint8_t unit = 0;        // of the texture
    uint8_t threshold = 0;   // 255ths
    uint8_t sharpness = 0;   // quarters: how much stronger a field gets across one pixel; 0: a picture
    uint8_t unused = 0;
};
constexpr float sharpestField = 255 / 4.0f;

// Collects four-cornered pieces and draws them together, as long as they need no more than eight textures.
class Batch {
public:
    // The view's middle is the world's origin.
    static void Begin(Vec2 viewSize);
    static void End();

    // The number under which the coming vertices read a texture.
    static uint8_t UnitOf(uint32_t texture) {
        if (texture == newestTexture) return newestUnit;
        return FindUnit(texture);
    }
    // Four vertices, around the piece.
    static Vertex* Add() {
        if (count + 4 > vertices.size()) Flush();
        count += 4;
        return &vertices[count - 4];
    }

    // How often the graphics processor was called since Begin.
    static int CallCount();

private:
    static uint8_t FindUnit(uint32_t texture);
    static void Flush();   // the units keep their numbers

    static std::array<Vertex, 4 * 16384> vertices;   // all that 16-bit indices reach
    static size_t count;
    static uint32_t newestTexture;
    static uint8_t newestUnit;
};

}   // namespace engine
