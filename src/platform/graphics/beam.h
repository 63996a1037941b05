#pragma once

#include <string>

#include "platform/graphics/atlas.h"
#include "platform/graphics/visual.h"

namespace engine {

// A beam, a flash of lightning, a warning line: along points, as a picture or, without one, in plain colour.
// The picture's lower edge lies at the first point; it is repeated upward to the last one.
class Beam : public Visual {
public:
    std::vector<Vec2> points;   // seen from the node
    bool inWorld = false;       // the points are places in the world, wherever the node stands
    float width = 0.1f;
    float endWidth = -1;   // at the last point; below 0: the same
    Color endColor;        // times its colour, at the last point
    bool repeats = true;   // or one picture is stretched over the whole
    bool soft = false;     // without a picture: brightest along its middle
    float flow = 0;        // how far the picture moves along it each second

    void SetPicture(std::string_view name);
    void SetEnds(Vec2 from, Vec2 to) { points = {from, to}; }

    void Created() override;
    Box Bounds() const override;
    void Paint(Painter& painter) override;

private:
    std::string picture;
    const Picture* drawn = nullptr;

    AUTHORED(Visual, points, inWorld, width, endWidth, endColor, repeats, soft, flow, picture)
};

}   // namespace engine
