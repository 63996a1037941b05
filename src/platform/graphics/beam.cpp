#include "platform/graphics/beam.h"

#include "platform/graphics/band.h"
#include "platform/graphics/pictures.h"
#include "platform/scene/time.h"

namespace engine {

void Beam::SetPicture(std::string_view name) {
    picture = name;
    drawn = FindPicture(name, this);
}

void Beam::Created() {
    Visual::Created();
    SetPicture(std::string(picture));
}

Box Beam::Bounds() const {
    if (points.empty()) return {};
    Matrix toLocal = inWorld ? GetNode()->World().Inverse() : Matrix();
    Box bounds{toLocal * points[0], toLocal * points[0]};
    for (Vec2 point : points) {
        point = toLocal * point;
        bounds.min = {std::min(bounds.min.x, point.x), std::min(bounds.min.y, point.y)};
        bounds.max = {std::max(bounds.max.x, point.x), std::max(bounds.max.y, point.y)};
    }
    return bounds.Grown(std::max(width, endWidth) / 2);
}

void Beam::Paint(Painter& painter) {
    if (inWorld) painter.StandInWorld();
    float lastWidth = endWidth < 0 ? width : endWidth, length = 0, done = 0;
    for (size_t index = 1; index < points.size(); ++index) length += Distance(points[index - 1], points[index]);
    if (length <= 0) return;
    static std::vector<Band::Joint> ribbonPoints;
    ribbonPoints.clear();
    for (size_t index = 0; index < points.size(); ++index) {
        if (index > 0) done += Distance(points[index - 1], points[index]);
        ribbonPoints.push_back(
            {points[index], Mix(width, lastWidth, done / length), Mix(Color(), endColor, done / length)});
    }
    Band ribbon{.picture = drawn, .soft = soft};
    if (drawn && repeats) {
        Vec2 size = drawn->bounds.Size();
        ribbon.tile = size.y * std::max(width, lastWidth) / size.x;
        ribbon.moved = flow * (GetNode()->IsRealTime() ? Time::RealNow() : Time::Now()) / ribbon.tile;
    }
    ribbon.Draw(painter, ribbonPoints);
}

COMPONENT(Beam)

}   // namespace engine
