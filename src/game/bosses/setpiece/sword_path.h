#pragma once

#include <vector>

#include "platform/base/math.h"
#include "platform/base/random.h"

// One straight leg of a thrust, in world space.
struct SwordSegment {
    Vec2 startPoint, direction;
    float segmentLength = 0;   // a whole number of steps

    Vec2 EndPoint() const { return startPoint + direction * segmentLength; }
};

// The way of the Angel's blade in a thrust. It runs straight until it leaves the bounds; while there is blade left, it
// then rises from below them, near where it left, towards the target.
class SwordPath {
public:
    struct Thrust {
        Vec2 start, direction, target;
        float spacing;   // units per step
        int steps;       // the blade's length
        Rect bounds;
    };
    SwordPath(const Thrust& thrust, Random& random);

    struct Point {
        Vec2 position, direction;
        size_t segment;
    };
    Point At(float distance) const;   // from the start, along the legs
    float Length() const;
    const std::vector<SwordSegment>& Segments() const { return segments; }

private:
    std::vector<SwordSegment> segments;
};
