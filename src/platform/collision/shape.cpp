#include "platform/collision/shape.h"

namespace engine {

namespace {

float SquaredDistance(Vec2 point, Vec2 from, Vec2 to) {
    Vec2 delta = to - from;
    float length = delta.SquaredLength();
    float t = length > 0 ? std::clamp(Dot(point - from, delta) / length, 0.0f, 1.0f) : 0;
    return (from + delta * t - point).SquaredLength();
}

// Slab test: the fraction of a segment at which it enters a box centred on the origin, or nullopt if it misses.
std::optional<float> EntryFraction(Vec2 start, Vec2 delta, Vec2 half) {
    float enter = 0, leave = 1;
    for (auto axis : {&Vec2::x, &Vec2::y}) {
        float begin = start.*axis, step = delta.*axis, extent = half.*axis;
        if (std::abs(step) < 1e-9f) {
            if (std::abs(begin) > extent) return {};
            continue;
        }
        float first = (-extent - begin) / step, second = (extent - begin) / step;
        enter = std::max(enter, std::min(first, second));
        leave = std::min(leave, std::max(first, second));
    }
    return enter <= leave ? std::optional(enter) : std::nullopt;
}

}   // namespace

Shape Shape::SweptFrom(Vec2 start) const {
    Vec2 delta = middle - start;
    float length = delta.Length();
    if (length < 1e-6f) return *this;
    Vec2 direction = delta / length;
    float forward = std::abs(Dot(direction, along)), sideways = std::abs(Cross(direction, along));
    Vec2 projected{half.x * forward + half.y * sideways, half.x * sideways + half.y * forward};
    return {middle - delta * 0.5f, direction, {projected.x + length * 0.5f, projected.y}, radius};
}

Box Shape::Bounds() const {
    Vec2 extent{std::abs(along.x) * half.x + std::abs(along.y) * half.y + radius,
                std::abs(along.y) * half.x + std::abs(along.x) * half.y + radius};
    return {middle - extent, middle + extent};
}

bool Shape::Touches(const Shape& other) const {
    // Either both are boxes, or at least one is a circle or capsule, i.e. a segment with a radius.
    float radiusSum = radius + other.radius;
    if (half == Vec2{} && other.half == Vec2{}) return (middle - other.middle).SquaredLength() <= radiusSum * radiusSum;
    if (half.y > 0 && other.half.y > 0) return OverlapsBox(other);
    const Shape& line = half.y > 0 ? other : *this;
    const Shape& box = half.y > 0 ? *this : other;
    Vec2 halfSegment = line.along * line.half.x;
    return box.SquaredDistanceTo(line.middle - halfSegment, line.middle + halfSegment) <= radiusSum * radiusSum;
}

float Shape::SquaredDistanceTo(Vec2 from, Vec2 to) const {
    from = Within(from);
    to = Within(to);
    if (EntryFraction(from, to - from, half)) return 0;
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

// Separating axis test.
bool Shape::OverlapsBox(const Shape& other) const {
    Vec2 offset = other.middle - middle;
    float cosine = std::abs(Dot(along, other.along)), sine = std::abs(Cross(along, other.along));
    return std::abs(Dot(offset, along)) <= half.x + other.half.x * cosine + other.half.y * sine &&
           std::abs(Dot(offset, Across())) <= half.y + other.half.x * sine + other.half.y * cosine &&
           std::abs(Dot(offset, other.along)) <= other.half.x + half.x * cosine + half.y * sine &&
           std::abs(Dot(offset, other.Across())) <= other.half.y + half.x * sine + half.y * cosine;
}

std::optional<float> Shape::HitBy(Vec2 start, Vec2 direction, float length) const {
    if (radius == 0) {
        Vec2 from = Within(start), delta = Within(start + direction * length) - from;
        std::optional<float> t = EntryFraction(from, delta, half);
        return t ? std::optional(*t * length) : std::nullopt;
    }
    Vec2 offset = middle - start;
    float nearest = Dot(offset, direction), inside = radius * radius - offset.SquaredLength();
    if (inside >= 0) return 0;
    float discriminant = nearest * nearest + inside;   // squared half chord length
    if (nearest < 0 || discriminant < 0) return {};
    float distance = nearest - std::sqrt(discriminant);
    return distance <= length ? std::optional(distance) : std::nullopt;
}

}   // namespace engine
