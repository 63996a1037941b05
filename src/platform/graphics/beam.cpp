/*
 * Draws a polyline as a ribbon. SetPicture resolves the picture's name to an atlas region; Paint
 * turns the points into ribbon points whose width and colour follow the distance travelled, then
 * hands them to Ribbon. A soft beam without a region also gets transparent ends.
 */
#include "platform/graphics/beam.h"

#include "platform/graphics/regions.h"
#include "platform/graphics/ribbon.h"

namespace engine {

namespace {

// Units. Tiles shrink with the width, so a beam that narrows to nothing would need countless ones.
constexpr float minTileLength = 0.05f;
constexpr float fadeLength = 2;   // of a soft beam's ends, as a multiple of its width

// Needs two points, which Paint's length check guarantees. The inserted point keeps its alpha, so
// the fade ends there: at width 0.1 and segment length 1, t is 0.2. The cap of 0.5 keeps it inside
// a short segment.
void FadeFront(std::vector<Ribbon::Point>& points) {
    const Ribbon::Point first = points[0], second = points[1];
    const float length = Distance(first.position, second.position);
    if (length <= 0) return;
    const float t = std::min(fadeLength * first.width / length, 0.5f);
    points.insert(points.begin() + 1, {Lerp(first.position, second.position, t), Lerp(first.width, second.width, t),
                                       Lerp(first.color, second.color, t)});
    points[0].color.alpha = 0;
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
    // A negative endWidth loses to width here, so it needs no case of its own.
    return bounds.Expanded(std::max(width, endWidth) / 2);
}

void Beam::Paint(Painter& painter) {
    if (inWorld) painter.UseWorldSpace();
    float lastWidth = endWidth < 0 ? width : endWidth, length = 0, done = 0;
    for (size_t index = 1; index < points.size(); ++index) length += Distance(points[index - 1], points[index]);
    // Fewer than two points, or all in one place, would make the divisions below 0 / 0.
    if (length <= 0) return;
    static std::vector<Ribbon::Point> ribbonPoints;
    ribbonPoints.clear();
    for (size_t index = 0; index < points.size(); ++index) {
        if (index > 0) done += Distance(points[index - 1], points[index]);
        ribbonPoints.push_back(
            {points[index], Lerp(width, lastWidth, done / length), Lerp(Color(), endColor, done / length)});
    }
    if (soft && !region) {
        FadeFront(ribbonPoints);
        // Reversing lets the same helper fade the far end; the second reversal restores the order.
        std::ranges::reverse(ribbonPoints);
        FadeFront(ribbonPoints);
        std::ranges::reverse(ribbonPoints);
    }
    Ribbon ribbon{.region = region, .soft = soft};
    if (region && repeats) {
        Vec2 size = region->bounds.Size();
        // A tile keeps the picture's proportions at the wider end: a 32 x 64 region on a beam 0.1
        // wide repeats every 0.2 units.
        ribbon.tileLength = std::max(size.y * std::max(width, lastWidth) / size.x, minTileLength);
        ribbon.scroll = Phase(scrollSpeed / ribbon.tileLength);
    }
    ribbon.Draw(painter, ribbonPoints);
}

COMPONENT(Beam)

}   // namespace engine
