#pragma once

#include <span>

#include "platform/graphics/painter.h"

namespace engine {

// A way through points as a band, drawn with a picture or, without one, with soft edges. Beams and trails are made of
// it.
struct Band {
    struct Joint {
        Vec2 place;
        float width;
        Color color;
    };
    const Picture* picture = nullptr;
    float tile = 0;      // length of one picture; 0: it is stretched over the whole
    bool soft = false;   // without a picture: brightest along its middle
    float moved = 0;     // by so much the picture has gone along, in tiles

    void Draw(Painter& painter, std::span<const Joint> joints) const;
};

}   // namespace engine
