#include "platform/collision/shape.h"

namespace engine {

namespace {

float SquaredDistance(Vec2 point, Vec2 from, Vec2 to) {
    Vec2 way = to - from;
    float length = way.SquaredLength();
    float share = length > 0 ? std::clamp(Dot(point - from, way) / length, 0.0f, 1.0f) : 0;
    return (from + way * share - point).SquaredLength();
}

// The part of a line, in shares of its way, that lies inside a box around the origin; none when it passes by.
std::optional<float> Entry(Vec2 start, Vec2 way, Vec2 half) {
    float enter = 0, leave = 1;
    for (auto axis : {&Vec2::x, &Vec2::y}) {
        float begin = start.*axis, step = way.*axis, reach = half.*axis;
        if (std::abs(step) < 1e-9f) {
            if (std::abs(begin) > reach) return {};
            continue;
        }
        float first = (-reach - begin) / step, second = (reach - begin) / step;
        enter = std::max(enter, std::min(first, second));
        leave = std::min(leave, std::max(first, second));
    }
    return enter <= leave ? std::optional(enter) : std::nullopt;
}

}   // namespace

Shape Shape::SweptFrom(Vec2 start) const {
    Vec2 way = middle - start;
    float length = way.Length();
    if (length < 1e-6f) return *this;
    Vec2 direction = way / length;
    float forward = std::abs(Dot(direction, along)), sideways = std::abs(Cross(direction, along));
    Vec2 seen{half.x * forward + half.y * sideways, half.x * sideways + half.y * forward};
    return {middle - way * 0.5f, direction, {seen.x + length * 0.5f, seen.y}, radius};
}

Box Shape::Bounds() const {
    Vec2 reach{std::abs(along.x) * half.x + std::abs(along.y) * half.y + radius,
               std::abs(along.y) * half.x + std::abs(along.x) * half.y + radius};
    return {middle - reach, middle + reach};
}

bool Shape::Touches(const Shape& other) const {
    // At least one of two is a circle or its way, that is, a line with a radius; or both are boxes with sharp corners.
    float reach = radius + other.radius;
    if (half == Vec2{} && other.half == Vec2{}) return (middle - other.middle).SquaredLength() <= reach * reach;
    if (half.y > 0 && other.half.y > 0) return OverlapsBox(other);
    const Shape& line = half.y > 0 ? other : *this;
    const Shape& box = half.y > 0 ? *this : other;
    Vec2 reachOfLine = line.along * line.half.x;
    return box.SquaredDistanceTo(line.middle - reachOfLine, line.middle + reachOfLine) <= reach * reach;
}

float Shape::SquaredDistanceTo(Vec2 from, Vec2 to) const {
    from = Within(from);
    to = Within(to);
    if (Entry(from, to - from, half)) return 0;
    auto outside = [&](Vec2 point) {
        Vec2 over{std::max(std::abs(point.x) - half.x, 0.0f), std::max(std::abs(point.y) - half.y, 0.0f)};
        return over.SquaredLength();
    };
    float nearest = std::min(outside(from), outside(to));
    for (Vec2 corner : {half, -half, Vec2{half.x, -half.y}, Vec2{-half.x, half.y}}) {
        nearest = std::min(nearest, SquaredDistance(corner, from, to));
    }
    return nearest;
}

// Two boxes are apart when they are so along the length or the width of one of them.
bool Shape::OverlapsBox(const Shape& other) const {
    Vec2 between = other.middle - middle;
    float cosine = std::abs(Dot(along, other.along)), sine = std::abs(Cross(along, other.along));
    return std::abs(Dot(between, along)) <= half.x + other.half.x * cosine + other.half.y * sine &&
           std::abs(Dot(between, Across())) <= half.y + other.half.x * sine + other.half.y * cosine &&
           std::abs(Dot(between, other.along)) <= other.half.x + half.x * cosine + half.y * sine &&
           std::abs(Dot(between, other.Across())) <= other.half.y + half.x * sine + half.y * cosine;
}

std::optional<float> Shape::HitBy(Vec2 start, Vec2 direction, float length) const {
    if (radius == 0) {
        Vec2 from = Within(start), way = Within(start + direction * length) - from;
        std::optional<float> share = Entry(from, way, half);
        return share ? std::optional(*share * length) : std::nullopt;
    }
    Vec2 between = middle - start;
    float nearest = Dot(between, direction), inside = radius * radius - between.SquaredLength();
    if (inside >= 0) return 0;
    float depth = nearest * nearest + inside;   // squared half of the way through the circle
    if (nearest < 0 || depth < 0) return {};
    float distance = nearest - std::sqrt(depth);
    return distance <= length ? std::optional(distance) : std::nullopt;
}

}   // namespace engine
