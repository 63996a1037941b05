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
    float passed = GetNode()->IsRealTime() ? Time::RealDelta() : Time::Delta();
    if (passed <= 0) return;
    for (Place& place : places) place.left -= passed;
    while (!places.empty() && places.back().left <= 0) places.pop_back();
    places.push_front({GetNode()->Position(), seconds});
}

Box Trail::Bounds() const {
    Matrix space = GetNode()->World().Inverse();
    Box bounds;
    for (const Place& place : places) {
        Vec2 point = space * place.position;
        bounds.min = {std::min(bounds.min.x, point.x), std::min(bounds.min.y, point.y)};
        bounds.max = {std::max(bounds.max.x, point.x), std::max(bounds.max.y, point.y)};
    }
    return bounds.Grown(width / 2);
}

void Trail::Paint(Painter& painter) {
    float size = std::abs(GetNode()->WorldScale().x);
    Vec2 head = GetNode()->Position();   // between two steps, where the thing itself is drawn
    painter.StandInWorld();
    static std::vector<Band::Joint> joints;
    joints.clear();
    joints.push_back({head, width * size, {}});
    for (const Place& place : places) {
        float age = 1 - place.left / seconds;
        // Places that lie too close together have no direction.
        if (Distance(place.position, joints.back().place) < 0.02f) continue;
        joints.push_back({place.position, Mix(width, endWidth, age) * size, Mix(Color(), endColor, age)});
    }
    // The picture hangs down from the node.
    std::reverse(joints.begin(), joints.end());
    Band{.picture = drawn, .soft = true}.Draw(painter, joints);
}

COMPONENT(Trail)

}   // namespace engine
