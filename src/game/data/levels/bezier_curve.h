#pragma once

#include <vector>

#include "platform/base/math.h"

// Bezier curves. The Get... functions return one point per physics step of a flight lasting totalTime seconds,
// excluding the start point and including the end point.
class BezierCurve {
public:
    static std::vector<Vec2> GetLinearBezierCurve(float totalTime, Vec2 p0, Vec2 p1);
    static std::vector<Vec2> GetQuadraticBezierCurve(float totalTime, Vec2 p0, Vec2 p1, Vec2 p2);
    static std::vector<Vec2> GetCubicBezierCurve(float totalTime, Vec2 p0, Vec2 p1, Vec2 p2, Vec2 p3);

    // t runs from 0 to 1.
    static constexpr Vec2 CalculateLinearBezierPoint(float t, Vec2 p0, Vec2 p1) { return p0 * (1 - t) + p1 * t; }
    static constexpr Vec2 CalculateQuadraticBezierPoint(float t, Vec2 p0, Vec2 p1, Vec2 p2) {
        float u = 1 - t;
        return p0 * (u * u) + p1 * (2 * u * t) + p2 * (t * t);
    }
    static constexpr Vec2 CalculateCubicBezierPoint(float t, Vec2 p0, Vec2 p1, Vec2 p2, Vec2 p3) {
        float u = 1 - t;
        return p0 * (u * u * u) + p1 * (3 * u * u * t) + p2 * (3 * u * t * t) + p3 * (t * t * t);
    }
};
