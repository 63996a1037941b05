#include "platform/graphics/trail.h"

#include "platform/graphics/band.h"
#include "platform/graphics/pictures.h"
#include "platform/scene/time.h"

namespace engine {

void Trail::Created() {
    Visual::Created();
    drawn = FindPicture(picture, this);
}

void Trail::Animate() {
    float deltaTime = GetNode()->IsRealTime() ? Time::RealDelta() : Time::Delta();
    if (deltaTime <= 0) return;
    for (Place& point : places) point.left -= deltaTime;
    while (!places.empty() && places.back().left <= 0) places.pop_back();
    places.push_front({GetNode()->Position(), seconds});
}

Box Trail::Bounds() const {
    Matrix toLocal = GetNode()->World().Inverse();
    Box bounds;
    for (const Place& point : places) {
        Vec2 local = toLocal * point.position;
        bounds.min = {std::min(bounds.min.x, local.x), std::min(bounds.min.y, local.y)};
        bounds.max = {std::max(bounds.max.x, local.x), std::max(bounds.max.y, local.y)};
    }
    return bounds.Grown(width / 2);
}

void Trail::Paint(Painter& painter) {
    float scale = std::abs(GetNode()->WorldScale().x);
    Vec2 head = GetNode()->Position();   // interpolated between physics steps, like the object's sprite
    painter.StandInWorld();
    static std::vector<Band::Joint> ribbonPoints;
    ribbonPoints.clear();
    ribbonPoints.push_back({head, width * scale, {}});
    for (const Place& point : places) {
        float age = 1 - point.left / seconds;
        // Points that are too close together give no usable direction.
        if (Distance(point.position, ribbonPoints.back().place) < 0.02f) continue;
        ribbonPoints.push_back({point.position, Mix(width, endWidth, age) * scale, Mix(Color(), endColor, age)});
    }
    // Ribbons start at the texture's bottom edge, and the top belongs at the node.
    std::reverse(ribbonPoints.begin(), ribbonPoints.end());
    Band{.picture = drawn, .soft = true}.Draw(painter, ribbonPoints);
}

COMPONENT(Trail)

}   // namespace engine
