/*
 * Does the geometry for a single shape type that covers circles, capsules and boxes: an oriented
 * rectangle around a centre, grown by a radius. A circle has zero half sizes, a capsule has only a
 * half length along its axis, and a box has no radius. Overlap tests therefore reduce to centre
 * distance, segment against box, or box against box, depending on which half sizes are zero.
 * Segments and rays are first moved into the box's local space. Shapes that just touch count as
 * overlapping.
 */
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
    // Starting from 0 and 1 limits the hit to the segment, and a start inside the box gives 0.
    // From x = -3 with a step of 4 and a half size of 1, the slab spans 0.5 to 1.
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
    Vec2 delta = center - start;
    float length = delta.Length();
    if (length < 1e-6f) return *this;
    Vec2 direction = delta / length;
    // Re-expresses the half sizes along the direction of travel. A box with half sizes (0.5, 0.25)
    // that moves 2 units along its normal becomes (1.25, 0.5); a circle becomes a capsule.
    float forward = std::abs(Dot(direction, axis)), sideways = std::abs(Cross(direction, axis));
    Vec2 projected{halfSize.x * forward + halfSize.y * sideways, halfSize.x * sideways + halfSize.y * forward};
    return {center - delta * 0.5f, direction, {projected.x + length * 0.5f, projected.y}, radius};
}

Rect Shape::Bounds() const {
    Vec2 extent{std::abs(axis.x) * halfSize.x + std::abs(axis.y) * halfSize.y + radius,
                std::abs(axis.y) * halfSize.x + std::abs(axis.x) * halfSize.y + radius};
    return {center - extent, center + extent};
}

bool Shape::Overlaps(const Shape& other) const {
    // Either both are boxes, or at least one is a circle or capsule, i.e. a segment with a radius.
    float radiusSum = radius + other.radius;
    if (halfSize == Vec2{} && other.halfSize == Vec2{})
        return (center - other.center).SquaredLength() <= radiusSum * radiusSum;
    if (halfSize.y > 0 && other.halfSize.y > 0) return OverlapsBox(other);
    // If neither shape has height, the other one serves as a box of zero height, so two capsules
    // take this path too.
    const Shape& line = halfSize.y > 0 ? other : *this;
    const Shape& box = halfSize.y > 0 ? *this : other;
    Vec2 halfSegment = line.axis * line.halfSize.x;
    return box.SquaredDistanceTo(line.center - halfSegment, line.center + halfSegment) <= radiusSum * radiusSum;
}

float Shape::SquaredDistanceTo(Vec2 from, Vec2 to) const {
    from = ToLocal(from);
    to = ToLocal(to);
    if (EntryFraction(from, to - from, halfSize)) return 0;
    auto outside = [&](Vec2 point) {
        Vec2 over{std::max(std::abs(point.x) - halfSize.x, 0.0f), std::max(std::abs(point.y) - halfSize.y, 0.0f)};
        return over.SquaredLength();
    };
    float nearest = std::min(outside(from), outside(to));
    // A segment can pass close to a corner while both of its ends are far away, so the end points
    // alone are not enough.
    for (Vec2 corner : {halfSize, -halfSize, Vec2{halfSize.x, -halfSize.y}, Vec2{-halfSize.x, halfSize.y}}) {
        nearest = std::min(nearest, SquaredDistance(corner, from, to));
    }
    return nearest;
}

// Separating axis test.
bool Shape::OverlapsBox(const Shape& other) const {
    Vec2 offset = other.center - center;
    // These weights project one box's half sizes onto the other's axes: at 45 degrees, a box with
    // half sizes of 1 reaches about 1.41.
    float cosine = std::abs(Dot(axis, other.axis)), sine = std::abs(Cross(axis, other.axis));
    return std::abs(Dot(offset, axis)) <= halfSize.x + other.halfSize.x * cosine + other.halfSize.y * sine &&
           std::abs(Dot(offset, Normal())) <= halfSize.y + other.halfSize.x * sine + other.halfSize.y * cosine &&
           std::abs(Dot(offset, other.axis)) <= other.halfSize.x + halfSize.x * cosine + halfSize.y * sine &&
           std::abs(Dot(offset, other.Normal())) <= other.halfSize.y + halfSize.x * sine + halfSize.y * cosine;
}

std::optional<float> Shape::Raycast(Vec2 start, Vec2 direction, float length) const {
    // With a radius, the shape is treated as a circle and its half sizes are ignored, so callers
    // pass unswept shapes. That branch also needs a direction of unit length.
    if (radius == 0) {
        Vec2 from = ToLocal(start), delta = ToLocal(start + direction * length) - from;
        std::optional<float> t = EntryFraction(from, delta, halfSize);
        return t ? std::optional(*t * length) : std::nullopt;
    }
    Vec2 offset = center - start;
    float nearest = Dot(offset, direction), inside = radius * radius - offset.SquaredLength();
    if (inside >= 0) return 0;
    // With the centre 5 units straight ahead and a radius of 1, `inside` is -24 and this is 1, so
    // the hit is at 5 - 1 = 4.
    float discriminant = nearest * nearest + inside;   // squared half chord length
    if (nearest < 0 || discriminant < 0) return {};
    float distance = nearest - std::sqrt(discriminant);
    return distance <= length ? std::optional(distance) : std::nullopt;
}

}   // namespace engine
