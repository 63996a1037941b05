#pragma once

#include "platform/base/math.h"

// A flight that bounces off the edges of a box around the origin.
struct Ricochet {
    Vec2 position;
    Vec2 direction;   // a unit vector, or zero

    // Moves by `distance` and bounces. A bounce that would run along a side, or straight between top and bottom, is
    // turned away by up to `minAngle` degrees. Returns true if it hit the top or the bottom.
    bool Advance(float distance, Vec2 halfSize, float minAngle);
};
