#pragma once

#include <deque>
#include <string>

#include "platform/graphics/atlas.h"
#include "platform/graphics/visual.h"

namespace engine {

// A ribbon through the node's recent positions that narrows and fades with age.
class Trail : public Visual {
public:
    float seconds = 0.4f;   // lifetime of a point
    float width = 0.2f;     // at the node
    float endWidth = 0;
    Color endColor{1, 1, 1, 0};   // multiplies the colour at the tail

    // Call after teleporting the node.
    void Clear() { points.clear(); }

    void OnCreate() override;
    void AnimationUpdate() override;
    Rect Bounds() const override;
    void Paint(Painter& painter) override;

protected:
    void OnShow() override { Clear(); }

private:
    struct Point {
        Vec2 position;
        float timeLeft;   // s
    };
    std::deque<Point> points;       // newest first, in world space
    Optional<SpriteName> picture;   // stretched over the trail, top edge at the node
    const AtlasRegion* region = nullptr;

    PROPERTIES(Visual, seconds, width, endWidth, endColor, picture)
};

}   // namespace engine
