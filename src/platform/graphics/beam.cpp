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
    Matrix space = inWorld ? GetNode()->World().Inverse() : Matrix();
    Box bounds{space * points[0], space * points[0]};
    for (Vec2 point : points) {
        point = space * point;
        bounds.min = {std::min(bounds.min.x, point.x), std::min(bounds.min.y, point.y)};
        bounds.max = {std::max(bounds.max.x, point.x), std::max(bounds.max.y, point.y)};
    }
    return bounds.Grown(std::max(width, endWidth) / 2);
}

void Beam::Paint(Painter& painter) {
    if (inWorld) painter.StandInWorld();
    float last = endWidth < 0 ? width : endWidth, length = 0, done = 0;
    for (size_t index = 1; index < points.size(); ++index) length += Distance(points[index - 1], points[index]);
    if (length <= 0) return;
    static std::vector<Band::Joint> joints;
    joints.clear();
    for (size_t index = 0; index < points.size(); ++index) {
        if (index > 0) done += Distance(points[index - 1], points[index]);
        joints.push_back({points[index], Mix(width, last, done / length), Mix(Color(), endColor, done / length)});
    }
    Band band{.picture = drawn, .soft = soft};
    if (drawn && repeats) {
        Vec2 size = drawn->bounds.Size();
        band.tile = size.y * std::max(width, last) / size.x;
        band.moved = flow * (GetNode()->IsRealTime() ? Time::RealNow() : Time::Now()) / band.tile;
    }
    band.Draw(painter, joints);
}

COMPONENT(Beam)

}   // namespace engine
