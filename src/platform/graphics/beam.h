#pragma once

#include <string>

#include "platform/graphics/atlas.h"
#include "platform/graphics/visual.h"

namespace engine {

// A line through points, textured or in plain colour: a beam, lightning, a warning line. The texture's bottom edge is
// at the first point, and it repeats towards the last.
class Beam : public Visual {
public:
    std::vector<Vec2> points;   // local space, unless inWorld
    bool inWorld = false;       // the points are in world space
    float width = 0.1f;
    float endWidth = -1;     // at the last point; negative: same as width
    Color endColor;          // multiplies the colour at the last point
    bool repeats = true;     // false stretches the texture over the whole length
    bool soft = false;       // untextured only: fades out from the centre line and towards both ends
    float scrollSpeed = 0;   // of the texture, units per second

    void SetPicture(std::string_view name);
    void SetEnds(Vec2 from, Vec2 to) { points = {from, to}; }

    void OnCreate() override;
    Rect Bounds() const override;
    void Paint(Painter& painter) override;

private:
    Optional<SpriteName> picture;
    const AtlasRegion* region = nullptr;

    PROPERTIES(Visual, points, inWorld, width, endWidth, endColor, repeats, soft, scrollSpeed, picture)
};

}   // namespace engine
