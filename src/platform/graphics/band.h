#pragma once

#include <span>

#include "platform/graphics/painter.h"

namespace engine {

// A polyline with a width, either textured or in plain colour with antialiased edges. Used by beams and trails.
struct Band {
    struct Joint {
        Vec2 place;
        float width;
        Color color;
    };
    const Picture* picture = nullptr;
    float tile = 0;      // length of one texture repeat; 0 stretches it over the whole ribbon
    bool soft = false;   // untextured only: fades out from the centre line
    float moved = 0;     // texture offset along the ribbon, in tiles

    void Draw(Painter& painter, std::span<const Joint> points) const;
};

}   // namespace engine
