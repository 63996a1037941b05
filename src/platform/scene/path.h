#pragma once

#include <vector>

#include "platform/base/math.h"

namespace engine {

enum class Curve { Straight, CatmullRom };

// A path through points, parameterised by arc length so that it can be followed at constant speed.
class Path {
public:
    Path() = default;
    explicit Path(std::vector<Vec2> points, Curve curve = Curve::CatmullRom);

    float Length() const { return distances.empty() ? 0 : distances.back(); }
    Vec2 At(float distance) const;
    Vec2 DirectionAt(float distance) const;   // unit vector

private:
    size_t SegmentAt(float distance) const;

    std::vector<Vec2> vertices;     // the curve, flattened to a polyline
    std::vector<float> distances;   // arc length at each vertex
};

}   // namespace engine
