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
    // Length 1 in the same direction; nothing stays nothing.
    Vec2 Normalized() const {
        float length = Length();
        return length > 1e-6f ? *this / length : Vec2{};
    }
    // Degrees counter-clockwise from the x axis.
    float Angle() const { return std::atan2(y, x) * degreesPerRadian; }
    Vec2 Turned(float degrees) const {
        float radians = degrees / degreesPerRadian, cosine = std::cos(radians), sine = std::sin(radians);
        return {cosine * x - sine * y, sine * x + cosine * y};
    }
};

constexpr Vec2 operator*(float factor, Vec2 vector) { return vector * factor; }
constexpr float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
constexpr float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
inline float Distance(Vec2 a, Vec2 b) { return (a - b).Length(); }
inline Vec2 FromAngle(float degrees) { return Vec2{1, 0}.Turned(degrees); }

constexpr float Mix(float from, float to, float share) { return from + (to - from) * share; }
constexpr Vec2 Mix(Vec2 from, Vec2 to, float share) { return from + (to - from) * share; }

// The same angle between -180 and 180 degrees: the shorter way round.
inline float ShortWay(float degrees) { return std::remainder(degrees, 360.0f); }

// Goes from one value towards another by at most a step.
constexpr float Towards(float from, float to, float step) {
    return to > from ? std::min(from + step, to) : std::max(from - step, to);
}
inline Vec2 Towards(Vec2 from, Vec2 to, float step) {
    float distance = Distance(from, to);
    return distance <= step || distance < 1e-6f ? to : from + (to - from) * (step / distance);
}

// Shares of full strength; the alpha is not multiplied in.
struct Color {
    float red = 1, green = 1, blue = 1, alpha = 1;

    constexpr bool operator==(const Color&) const = default;
    constexpr Color operator*(Color other) const {
        return {red * other.red, green * other.green, blue * other.blue, alpha * other.alpha};
    }
    constexpr Color WithAlpha(float value) const { return {red, green, blue, value}; }
};

constexpr Color Mix(Color from, Color to, float share) {
    return {Mix(from.red, to.red, share), Mix(from.green, to.green, share), Mix(from.blue, to.blue, share),
            Mix(from.alpha, to.alpha, share)};
}

struct Box {
    Vec2 min, max;

    constexpr Vec2 Size() const { return max - min; }
    constexpr Vec2 Middle() const { return (min + max) * 0.5f; }
    constexpr bool Contains(Vec2 point) const {
        return point.x >= min.x && point.x <= max.x && point.y >= min.y && point.y <= max.y;
    }
    constexpr Vec2 Nearest(Vec2 point) const {
        return {std::clamp(point.x, min.x, max.x), std::clamp(point.y, min.y, max.y)};
    }
    constexpr bool Touches(const Box& other) const {
        return min.x <= other.max.x && max.x >= other.min.x && min.y <= other.max.y && max.y >= other.min.y;
    }
    constexpr Box Grown(float by) const { return {min - Vec2{by, by}, max + Vec2{by, by}}; }
};

// Where a node stands in the world: turns, scales and moves points.
struct Matrix {
    Vec2 right{1, 0}, up{0, 1}, origin;

    constexpr Vec2 operator*(Vec2 point) const { return right * point.x + up * point.y + origin; }
    constexpr Vec2 Direction(Vec2 vector) const { return right * vector.x + up * vector.y; }
    constexpr Matrix operator*(const Matrix& inner) const {
        return {Direction(inner.right), Direction(inner.up), *this * inner.origin};
    }
    // A matrix that flattens everything has no inverse; it gives back the origin's distance alone.
    constexpr Matrix Inverse() const {
        float area = Cross(right, up);
        if (area == 0) return {{0, 0}, {0, 0}, -origin};
        Matrix inverse{{up.y / area, -right.y / area}, {-up.x / area, right.x / area}, {}};
        inverse.origin = -inverse.Direction(origin);
        return inverse;
    }
    static Matrix At(Vec2 place, float turn, Vec2 scale) {
        Vec2 axis = turn == 0 ? Vec2{1, 0} : FromAngle(turn);
        return {axis * scale.x, Vec2{-axis.y, axis.x} * scale.y, place};
    }
};

}   // namespace engine
