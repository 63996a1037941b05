#pragma once

#include "platform/graphics/atlas.h"

namespace engine {

// The atlas's pages as textures. They are read from the moment in which somebody asks for one of their pictures, a
// little with each drawing, so that they are there when they are drawn; what isn't is read at once. Those that nobody
// has drawn for long make room for others.
class Pages {
public:
    static const Atlas& All();

    static void Want(int page);
    // 0 when it can't be read.
    static uint32_t TextureOf(int page);

    // Called once for each drawing.
    static void Advance();
};

}   // namespace engine
