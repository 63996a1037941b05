#pragma once

#include <optional>

#include "platform/base/math.h"

namespace engine {

// A world-space collision shape: a circle, an oriented box, or a capsule (a swept circle).
struct Shape {
    Vec2 center;
    Vec2 axis{1, 0};    // unit vector along its length
    Vec2 halfSize;      // half length and half width; zero for a circle
    float radius = 0;   // of a circle or capsule

    static Shape Circle(Vec2 center, float radius) { return {center, {1, 0}, {}, radius}; }

    // The area covered by moving in a straight line from `start` to its current position. For a box this is
    // approximated by a box aligned with the movement.
    Shape SweptFrom(Vec2 start) const;

    Rect Bounds() const;
    bool Overlaps(const Shape& other) const;
    // Distance along a ray to a circle or box; 0 if the ray starts inside. `direction` must be normalized.
    std::optional<float> Raycast(Vec2 start, Vec2 direction, float length) const;

private:
    Vec2 Normal() const { return {-axis.y, axis.x}; }
    // Converts to the box's space: origin at its centre, x along its length.
    Vec2 ToLocal(Vec2 point) const { return {Dot(point - center, axis), Dot(point - center, Normal())}; }
    float SquaredDistanceTo(Vec2 from, Vec2 to) const;
    bool OverlapsBox(const Shape& other) const;
};

}   // namespace engine
