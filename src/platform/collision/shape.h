#pragma once

#include <optional>

#include "platform/base/math.h"

namespace engine {

// A place that can be touched: a circle, a turned box, or a circle's way from one place to another.
struct Shape {
    Vec2 middle;
    Vec2 along{1, 0};   // the direction of its length; length 1
    Vec2 half;          // half its length and half its width; nothing for a circle
    float radius = 0;   // by which all of that is rounded

    static Shape Circle(Vec2 middle, float radius) { return {middle, {1, 0}, {}, radius}; }

    // What it passes over on its straight way from another place to where it is. Boxes are taken as long and wide as
    // they are seen from their direction.
    Shape SweptFrom(Vec2 start) const;

    Box Bounds() const;
    bool Touches(const Shape& other) const;
    // How far a ray gets before it touches a circle or a box; 0 when it begins inside. The direction has length 1.
    std::optional<float> HitBy(Vec2 start, Vec2 direction, float length) const;

private:
    Vec2 Across() const { return {-along.y, along.x}; }
    // Seen from the box: its middle is the origin, its length lies along x.
    Vec2 Within(Vec2 point) const { return {Dot(point - middle, along), Dot(point - middle, Across())}; }
    float SquaredDistanceTo(Vec2 from, Vec2 to) const;
    bool OverlapsBox(const Shape& other) const;
};

}   // namespace engine
