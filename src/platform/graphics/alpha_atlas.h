#pragma once

#include <cstdint>
#include <vector>

#include "platform/base/math.h"

namespace engine {

// A region of an alpha-only texture that holds a signed distance field (SDF) or an opacity.
struct AlphaRegion {
    uint32_t texture = 0;
    Rect uv;   // 0 to 1
};

// Atlas for textures generated at run time: glyphs and the ribbon.
class AlphaAtlas {
public:
    // Uploads alpha values, row by row from the top left. Needs an open window.
    static AlphaRegion Add(const std::vector<uint8_t>& values, int width, int height);

    // An SDF that is 0 at the top and bottom edge and 1 in the middle.
    static AlphaRegion Ribbon();

    // Deletes all regions if they fill too many textures, and returns whether it did. Only call it between frames.
    static bool ClearIfFull();
};

}   // namespace engine
