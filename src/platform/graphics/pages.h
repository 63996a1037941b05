#pragma once

#include "platform/graphics/atlas.h"

// The atlas's pages as textures. They are read by threads of their own from the moment in which somebody asks for one
// of their pictures, so that they are there when it is drawn; those that nobody has drawn for long make room for others.
class Pages {
public:
    static const Atlas& All();

    static void Want(int page);
    // Waits for it, if need be. 0 when it can't be read.
    static uint32_t TextureOf(int page);

    // Called once for each drawing: takes up what has been read.
    static void Advance();
};
