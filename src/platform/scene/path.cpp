/*
 * Flattens a list of points into a polyline and answers queries on it by distance travelled. The
 * constructor fills two parallel arrays, the vertices and the arc length at each, and the queries
 * search the second for the segment that holds a distance. Interpolating linearly within that
 * segment gives a constant speed however the points are spaced.
 */
#include "platform/scene/path.h"

namespace engine {

namespace {

constexpr int segmentsPerSpan = 24;

Vec2 CatmullRom(Vec2 before, Vec2 from, Vec2 to, Vec2 after, float t) {
    Vec2 a = from * 2, b = to - before, c = before * 2 - from * 5 + to * 4 - after,
         d = from * 3 - before - to * 3 + after;
    return (a + (b + (c + d * t) * t) * t) * 0.5f;
}

}   // namespace

Path::Path(std::vector<Vec2> points, Curve curve) {
    // Consecutive duplicate points would distort the curve.
    auto isSame = [](Vec2 a, Vec2 b) { return (a - b).SquaredLength() < 1e-8f; };
    points.erase(std::unique(points.begin(), points.end(), isSame), points.end());
    auto add = [&](Vec2 point) {
        float step = vertices.empty() ? 0 : Distance(vertices.back(), point);
        // At divides by the length of a segment, so a point that barely moves adds no vertex.
        if (!vertices.empty() && step < 1e-6f) return;
        distances.push_back(Length() + step);
        vertices.push_back(point);
    };
    if (points.empty()) return;
    add(points[0]);
    bool isClosed = points.size() > 2 && isSame(points.front(), points.back());
    for (size_t index = 1; index < points.size(); ++index) {
        Vec2 from = points[index - 1], to = points[index];
        // At the ends, extrapolate the control points, or wrap around if the path is closed.
        Vec2 before = index > 1 ? points[index - 2] : isClosed ? points[points.size() - 2] : from * 2 - to;
        // The last point of a closed path repeats the first, so the neighbour across the seam is
        // the second point here and the second last above.
        Vec2 after = index + 1 < points.size() ? points[index + 1] : isClosed ? points[1] : to * 2 - from;
        for (int segment = 1; curve == Curve::CatmullRom && segment < segmentsPerSpan; ++segment) {
            add(CatmullRom(before, from, to, after, static_cast<float>(segment) / segmentsPerSpan));
        }
        add(to);
    }
}

size_t Path::SegmentAt(float distance) const {
    auto next = std::upper_bound(distances.begin(), distances.end(), distance);
    size_t index = static_cast<size_t>(next - distances.begin());
    // The search finds the first vertex beyond the distance, and the segment starts one before it.
    // With distances 0, 10 and 25, a distance of 12 gives index 2, so segment 1; 25 gives index 3,
    // clamped to 2, so segment 1 again. There must be at least two vertices.
    return std::clamp<size_t>(index, 1, vertices.size() - 1) - 1;
}

Vec2 Path::At(float distance) const {
    if (vertices.size() < 2) return vertices.empty() ? Vec2{} : vertices[0];
    distance = std::clamp(distance, 0.0f, Length());
    size_t segment = SegmentAt(distance);
    return Lerp(vertices[segment], vertices[segment + 1],
                (distance - distances[segment]) / (distances[segment + 1] - distances[segment]));
}

Vec2 Path::DirectionAt(float distance) const {
    if (vertices.size() < 2) return {0, 1};
    size_t segment = SegmentAt(std::clamp(distance, 0.0f, Length()));
    return (vertices[segment + 1] - vertices[segment]).Normalized();
}

}   // namespace engine
