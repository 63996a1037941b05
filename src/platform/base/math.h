/*
 * Small value types for 2D geometry and colors, with the interpolation and stepping helpers used
 * on them. Angles are in degrees throughout and are converted to radians just around the
 * trigonometric calls. Matrix builds on Vec2: its two axes and origin are plain vectors, and its
 * products and inverse are made from TransformVector and Cross.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace engine {

constexpr float pi = 3.1415927f;
constexpr float degreesPerRadian = 57.29578f;

struct Vec2 {
    float x = 0, y = 0;

    constexpr Vec2 operator+(Vec2 other) const { return {x + other.x, y + other.y}; }
    constexpr Vec2 operator-(Vec2 other) const { return {x - other.x, y - other.y}; }
    // Multiplies per component, as for scaling; Dot gives the scalar product.
    constexpr Vec2 operator*(Vec2 other) const { return {x * other.x, y * other.y}; }
    constexpr Vec2 operator*(float factor) const { return {x * factor, y * factor}; }
    constexpr Vec2 operator/(float divisor) const { return {x / divisor, y / divisor}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2& operator+=(Vec2 other) { return *this = *this + other; }
    constexpr Vec2& operator-=(Vec2 other) { return *this = *this - other; }
    constexpr Vec2& operator*=(float factor) { return *this = *this * factor; }
    constexpr bool operator==(const Vec2&) const = default;

    float Length() const { return std::sqrt(x * x + y * y); }
    constexpr float SquaredLength() const { return x * x + y * y; }
    // The unit vector in the same direction; zero for the zero vector.
    Vec2 Normalized() const {
        float length = Length();
        // The threshold avoids dividing by a length that is zero or nearly so.
        return length > 1e-6f ? *this / length : Vec2{};
    }
    // Degrees counter-clockwise from the x axis.
    float Angle() const { return std::atan2(y, x) * degreesPerRadian; }
    // Positive angles turn counter-clockwise: (1, 0) by 90 degrees gives (0, 1), apart from
    // rounding.
    Vec2 Rotated(float degrees) const {
        float radians = degrees / degreesPerRadian, cosine = std::cos(radians), sine = std::sin(radians);
        return {cosine * x - sine * y, sine * x + cosine * y};
    }
};

constexpr Vec2 operator*(float factor, Vec2 vector) { return vector * factor; }
constexpr float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
// Positive if `b` lies counter-clockwise of `a`: (1, 0) and (0, 1) give 1, and swapping them gives
// -1. Parallel vectors give 0.
constexpr float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
inline float Distance(Vec2 a, Vec2 b) { return (a - b).Length(); }
inline Vec2 FromAngle(float degrees) { return Vec2{1, 0}.Rotated(degrees); }

// `t` is not clamped, so values outside 0 to 1 extrapolate: from 10 to 20 with 1.5 gives 25.
constexpr float Lerp(float from, float to, float t) { return from + (to - from) * t; }
constexpr Vec2 Lerp(Vec2 from, Vec2 to, float t) { return from + (to - from) * t; }

// Wraps an angle to [-180, 180] degrees.
inline float WrapAngle(float degrees) { return std::remainder(degrees, 360.0f); }

// Moves `from` towards `to` by at most `maxDelta`.
constexpr float MoveTowards(float from, float to, float maxDelta) {
    // Clamping to the target prevents overshooting: 0.9 towards 1 by 0.25 gives 1. `maxDelta` must
    // not be negative, or the value moves away.
    return to > from ? std::min(from + maxDelta, to) : std::max(from - maxDelta, to);
}
inline Vec2 MoveTowards(Vec2 from, Vec2 to, float maxDelta) {
    float distance = Distance(from, to);
    // From (0, 0) to (3, 4) by 2, the distance is 5 and the factor 0.4, which gives (1.2, 1.6).
    // The second test keeps tiny distances out of the division.
    return distance <= maxDelta || distance < 1e-6f ? to : from + (to - from) * (maxDelta / distance);
}

// Channels from 0 to 1; alpha is not premultiplied.
struct Color {
    float red = 1, green = 1, blue = 1, alpha = 1;

    constexpr bool operator==(const Color&) const = default;
    // Tints one color by another; the default, opaque white, changes nothing.
    constexpr Color operator*(Color other) const {
        return {red * other.red, green * other.green, blue * other.blue, alpha * other.alpha};
    }
    constexpr Color WithAlpha(float value) const { return {red, green, blue, value}; }
};

constexpr Color Lerp(Color from, Color to, float t) {
    return {Lerp(from.red, to.red, t), Lerp(from.green, to.green, t), Lerp(from.blue, to.blue, t),
            Lerp(from.alpha, to.alpha, t)};
}

// An axis-aligned box. `min` must not exceed `max` on either axis, as std::clamp in ClosestPoint
// requires that order.
struct Rect {
    Vec2 min, max;

    constexpr Vec2 Size() const { return max - min; }
    constexpr Vec2 Center() const { return (min + max) * 0.5f; }
    constexpr bool Contains(Vec2 point) const {
        return point.x >= min.x && point.x <= max.x && point.y >= min.y && point.y <= max.y;
    }
    constexpr Vec2 ClosestPoint(Vec2 point) const {
        // A point inside is returned unchanged. For a box from (0, 0) to (10, 10), (15, 5) gives
        // (10, 5).
        return {std::clamp(point.x, min.x, max.x), std::clamp(point.y, min.y, max.y)};
    }
    constexpr bool Overlaps(const Rect& other) const {
        // Boxes that merely touch at an edge overlap too, just as Contains includes the edges.
        return min.x <= other.max.x && max.x >= other.min.x && min.y <= other.max.y && max.y >= other.min.y;
    }
    // The margin is added on each side, so the size grows by twice as much.
    constexpr Rect Expanded(float margin) const { return {min - Vec2{margin, margin}, max + Vec2{margin, margin}}; }
};

// A 2D affine transform: rotation, scale and translation.
struct Matrix {
    // The images of the x and y axes, and of the point (0, 0). The defaults form the identity.
    Vec2 right{1, 0}, up{0, 1}, origin;

    constexpr Vec2 operator*(Vec2 point) const { return right * point.x + up * point.y + origin; }
    // Leaves out the origin, because directions and sizes don't change when moved.
    constexpr Vec2 TransformVector(Vec2 vector) const { return right * vector.x + up * vector.y; }
    // The product applies `inner` first, then this matrix, so a parent's matrix goes on the left.
    constexpr Matrix operator*(const Matrix& inner) const {
        return {TransformVector(inner.right), TransformVector(inner.up), *this * inner.origin};
    }
    // A singular matrix has no inverse; the result then maps every point to -origin.
    constexpr Matrix Inverse() const {
        float determinant = Cross(right, up);
        if (determinant == 0) return {{0, 0}, {0, 0}, -origin};
        Matrix inverse{{up.y / determinant, -right.y / determinant}, {-up.x / determinant, right.x / determinant}, {}};
        // Needs the inverted axes from the line above. For scale 2 at (10, 0) they are halved and
        // the origin becomes (-5, 0), so (10, 0) maps back to (0, 0).
        inverse.origin = -inverse.TransformVector(origin);
        return inverse;
    }
    static Matrix FromTransform(Vec2 position, float rotation, Vec2 scale) {
        Vec2 axis = rotation == 0 ? Vec2{1, 0} : FromAngle(rotation);
        // The up axis is the right axis turned by 90 degrees, then scaled. Rotation 90 with scale
        // (2, 3) gives right (0, 2) and up (-3, 0).
        return {axis * scale.x, Vec2{-axis.y, axis.x} * scale.y, position};
    }
};

}   // namespace engine
