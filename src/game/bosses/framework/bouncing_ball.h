#pragma once

#include "platform/base/math.h"

// The flight of a ball that bounces off the edges of the play area.
struct BouncingBall {
    Vec2 position;
    Vec2 direction;             // a unit vector
    float speed = 0;            // units/s
    float radius = 1;           // units
    float minBounceAngle = 0;   // degrees

    // Returns true if it bounced off the top or the bottom.
    bool Advance(float seconds);
};
