#include "platform/graphics/beam.h"

#include "platform/graphics/regions.h"
#include "platform/graphics/ribbon.h"
#include "platform/scene/time.h"

namespace engine {

namespace {

// Units. Tiles shrink with the width, so a beam that narrows to nothing would need countless ones.
constexpr float minTileLength = 0.05f;
constexpr float tipLength = 3;   // of a soft beam, as a multiple of its width

Ribbon::Point Between(const Ribbon::Point& from, const Ribbon::Point& to, float t) {
    return {Lerp(from.position, to.position, t), Lerp(from.width, to.width, t), Lerp(from.color, to.color, t)};
}

// Narrows the first end to a rounded tip.
void TaperFront(std::vector<Ribbon::Point>& points) {
    const Ribbon::Point first = points[0], second = points[1];
    const float length = Distance(first.position, second.position);
    if (length <= 0) return;
    const float tip = std::min(tipLength * first.width / length, 0.5f);
    Ribbon::Point shoulder = Between(first, second, tip / 3);
    shoulder.width *= 0.7f;
    points[0].width = 0;
    points.insert(points.begin() + 1, {shoulder, Between(first, second, tip)});
}

}   // namespace

void Beam::SetPicture(std::string_view name) {
    picture = name;
    region = FindRegion(name, this);
}

void Beam::OnCreate() {
    Visual::OnCreate();
    SetPicture(std::string(picture));
}

Rect Beam::Bounds() const {
    if (points.empty()) return {};
    Matrix toLocal = inWorld ? GetNode()->WorldMatrix().Inverse() : Matrix();
    Rect bounds{toLocal * points[0], toLocal * points[0]};
    for (Vec2 point : points) {
        point = toLocal * point;
        bounds.min = {std::min(bounds.min.x, point.x), std::min(bounds.min.y, point.y)};
        bounds.max = {std::max(bounds.max.x, point.x), std::max(bounds.max.y, point.y)};
    }
    return bounds.Expanded(std::max(width, endWidth) / 2);
}

void Beam::Paint(Painter& painter) {
    if (inWorld) painter.UseWorldSpace();
    float lastWidth = endWidth < 0 ? width : endWidth, length = 0, done = 0;
    for (size_t index = 1; index < points.size(); ++index) length += Distance(points[index - 1], points[index]);
    if (length <= 0) return;
    static std::vector<Ribbon::Point> ribbonPoints;
    ribbonPoints.clear();
    for (size_t index = 0; index < points.size(); ++index) {
        if (index > 0) done += Distance(points[index - 1], points[index]);
        ribbonPoints.push_back(
            {points[index], Lerp(width, lastWidth, done / length), Lerp(Color(), endColor, done / length)});
    }
    if (soft && !region) {
        TaperFront(ribbonPoints);
        std::ranges::reverse(ribbonPoints);
        TaperFront(ribbonPoints);
        std::ranges::reverse(ribbonPoints);
    }
    Ribbon ribbon{.region = region, .soft = soft};
    if (region && repeats) {
        Vec2 size = region->bounds.Size();
        ribbon.tileLength = std::max(size.y * std::max(width, lastWidth) / size.x, minTileLength);
        ribbon.scroll = scrollSpeed * (GetNode()->IsRealTime() ? Time::RealNow() : Time::Now()) / ribbon.tileLength;
    }
    ribbon.Draw(painter, ribbonPoints);
}

COMPONENT(Beam)

}   // namespace engine
