#pragma once

#include <cstdint>
#include <vector>

#include "platform/base/math.h"

namespace engine {

// A piece of a texture that holds a distance or a strength in its alpha alone.
struct Stencil {
    uint32_t texture = 0;
    Box place;   // shares of the texture
};

// The textures of all that isn't drawn by artists: letters and plain shapes.
class Stencils {
public:
    // Uploads values, row by row from the upper left. Needs a window.
    static Stencil Add(const std::vector<uint8_t>& values, int width, int height);

    // Shapes; in fields the edge is at 0 and the middle at 1.
    static const Stencil& Solid();
    static const Stencil& Disc();    // a field, round
    static const Stencil& Band();    // a field, from the top edge over the middle to the bottom edge
    static const Stencil& Light();   // a strength, fading out from the middle
};

}   // namespace engine
