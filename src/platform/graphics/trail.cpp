/*
 * Records where a node has been and draws a tapering, fading ribbon through those places.
 * AnimationUpdate ages the world-space points and adds the current one, Bounds encloses them in
 * local space, and Paint turns them into ribbon points.
 */
#include "platform/graphics/trail.h"

#include "platform/graphics/regions.h"
#include "platform/graphics/ribbon.h"
#include "platform/scene/time.h"

namespace engine {

void Trail::OnCreate() {
    Visual::OnCreate();
    region = FindRegion(picture, this);
}

void Trail::AnimationUpdate() {
    float deltaTime = GetNode()->IsRealTime() ? Time::RealDelta() : Time::Delta();
    // While time stands still nothing ages or is added, so a paused trail keeps its shape.
    if (deltaTime <= 0) return;
    for (Point& point : points) point.timeLeft -= deltaTime;
    while (!points.empty() && points.back().timeLeft <= 0) points.pop_back();
    points.push_front({GetNode()->WorldPosition(), seconds});
}

Rect Trail::Bounds() const {
    Matrix toLocal = GetNode()->WorldMatrix().Inverse();
    Rect bounds;
    for (const Point& point : points) {
        Vec2 local = toLocal * point.position;
        bounds.min = {std::min(bounds.min.x, local.x), std::min(bounds.min.y, local.y)};
        bounds.max = {std::max(bounds.max.x, local.x), std::max(bounds.max.y, local.y)};
    }
    // Local units, so the width is not multiplied by the node's scale as it is in Paint.
    return bounds.Expanded(width / 2);
}

void Trail::Paint(Painter& painter) {
    float scale = std::abs(GetNode()->WorldScale().x);
    Vec2 head = GetNode()->WorldPosition();   // interpolated between physics steps, like the object's sprite
    painter.UseWorldSpace();
    static std::vector<Ribbon::Point> ribbonPoints;
    ribbonPoints.clear();
    ribbonPoints.push_back({head, width * scale, {}});
    for (const Point& point : points) {
        // 0 for a fresh point, 1 at expiry. With seconds = 0.4 and 0.1 left it is 0.75, so a width
        // of 0.2 tapering to 0 has shrunk to 0.05.
        float age = 1 - point.timeLeft / seconds;
        // Points that are too close together give no usable direction.
        if (Distance(point.position, ribbonPoints.back().position) < 0.02f) continue;
        ribbonPoints.push_back({point.position, Lerp(width, endWidth, age) * scale, Lerp(Color(), endColor, age)});
    }
    // Ribbons start at the texture's bottom edge, and the top belongs at the node.
    std::reverse(ribbonPoints.begin(), ribbonPoints.end());
    Ribbon{.region = region, .soft = true}.Draw(painter, ribbonPoints);
}

COMPONENT(Trail)

}   // namespace engine
