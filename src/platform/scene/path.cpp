#include "platform/scene/path.h"

namespace engine {

namespace {

constexpr int piecesPerPoint = 24;

Vec2 CatmullRom(Vec2 before, Vec2 from, Vec2 to, Vec2 after, float share) {
    Vec2 a = from * 2, b = to - before, c = before * 2 - from * 5 + to * 4 - after,
         d = from * 3 - before - to * 3 + after;
    return (a + (b + (c + d * share) * share) * share) * 0.5f;
}

}   // namespace

Path::Path(std::vector<Vec2> points, Curve curve) {
    // A point where one already stands would bend the way.
    auto isSame = [](Vec2 a, Vec2 b) { return (a - b).SquaredLength() < 1e-8f; };
    points.erase(std::unique(points.begin(), points.end(), isSame), points.end());
    auto add = [&](Vec2 place) {
        float step = places.empty() ? 0 : Distance(places.back(), place);
        if (!places.empty() && step < 1e-6f) return;
        distances.push_back(Length() + step);
        places.push_back(place);
    };
    if (points.empty()) return;
    add(points[0]);
    bool isClosed = points.size() > 2 && isSame(points.front(), points.back());
    for (size_t index = 1; index < points.size(); ++index) {
        Vec2 from = points[index - 1], to = points[index];
        // Beyond its ends the way goes on as it came, or round again without a bend.
        Vec2 before = index > 1 ? points[index - 2] : isClosed ? points[points.size() - 2] : from * 2 - to;
        Vec2 after = index + 1 < points.size() ? points[index + 1] : isClosed ? points[1] : to * 2 - from;
        for (int piece = 1; curve == Curve::CatmullRom && piece < piecesPerPoint; ++piece) {
            add(CatmullRom(before, from, to, after, static_cast<float>(piece) / piecesPerPoint));
        }
        add(to);
    }
}

size_t Path::PieceAt(float distance) const {
    auto next = std::upper_bound(distances.begin(), distances.end(), distance);
    size_t index = static_cast<size_t>(next - distances.begin());
    return std::clamp<size_t>(index, 1, places.size() - 1) - 1;
}

Vec2 Path::At(float distance) const {
    if (places.size() < 2) return places.empty() ? Vec2{} : places[0];
    distance = std::clamp(distance, 0.0f, Length());
    size_t piece = PieceAt(distance);
    return Mix(places[piece], places[piece + 1],
               (distance - distances[piece]) / (distances[piece + 1] - distances[piece]));
}

Vec2 Path::DirectionAt(float distance) const {
    if (places.size() < 2) return {0, 1};
    size_t piece = PieceAt(std::clamp(distance, 0.0f, Length()));
    return (places[piece + 1] - places[piece]).Normalized();
}

}   // namespace engine
