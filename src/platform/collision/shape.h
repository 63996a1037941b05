#pragma once

#include <optional>

#include "platform/base/math.h"

namespace engine {

// A world-space collision shape: a circle, an oriented box, or a capsule (a swept circle).
struct Shape {
    Vec2 middle;
    Vec2 along{1, 0};   // unit vector along its length
    Vec2 half;          // half length and half width; zero for a circle
    float radius = 0;   // of a circle or capsule

    static Shape Circle(Vec2 center, float radius) { return {center, {1, 0}, {}, radius}; }

    // The area covered by moving in a straight line from `start` to its current position. For a box this is
    // approximated by a box aligned with the movement.
    Shape SweptFrom(Vec2 start) const;

    Box Bounds() const;
    bool Touches(const Shape& other) const;
    // Distance along a ray to a circle or box; 0 if the ray starts inside. `direction` must be normalized.
    std::optional<float> HitBy(Vec2 start, Vec2 direction, float length) const;

private:
    Vec2 Across() const { return {-along.y, along.x}; }
    // Converts to the box's space: origin at its centre, x along its length.
    Vec2 Within(Vec2 point) const { return {Dot(point - middle, along), Dot(point - middle, Across())}; }
    float SquaredDistanceTo(Vec2 from, Vec2 to) const;
    bool OverlapsBox(const Shape& other) const;
};

}   // namespace engine
