#pragma once

#include <vector>

#include "platform/base/math.h"

namespace engine {

enum class Curve { Straight, CatmullRom };

// A way through points, measured, so that whoever follows it keeps an even speed.
class Path {
public:
    Path() = default;
    explicit Path(std::vector<Vec2> points, Curve curve = Curve::CatmullRom);

    float Length() const { return distances.empty() ? 0 : distances.back(); }
    Vec2 At(float distance) const;
    Vec2 DirectionAt(float distance) const;   // length 1

private:
    size_t PieceAt(float distance) const;

    std::vector<Vec2> places;       // close enough to each other to be joined by straight lines
    std::vector<float> distances;   // of each place from the start
};

}   // namespace engine
