#pragma once

#include "platform/graphics/sprite.h"

// A picture stretched from one place to another, or laid in a row between them when it is tiled: rails, lightning.
class Span : public Sprite {
public:
    // In the world; the picture's lower end lies at the first place.
    void Lay(Vec2 from, Vec2 to);

    float width = 0.3f;   // units

    AUTHORED(Sprite, width)
};
