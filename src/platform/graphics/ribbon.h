#pragma once

#include <span>

#include "platform/graphics/painter.h"

namespace engine {

// A polyline with a width, either textured or in plain colour with antialiased edges. Used by beams and trails.
struct Ribbon {
    struct Point {
        Vec2 position;
        float width;
        Color color;
    };
    const AtlasRegion* region = nullptr;
    float tileLength = 0;   // length of one texture repeat; 0 stretches it over the whole ribbon
    bool soft = false;      // untextured only: fades out from the centre line
    float scroll = 0;       // texture offset along the ribbon, in tiles

    void Draw(Painter& painter, std::span<const Point> points) const;
};

}   // namespace engine
