/*
 * Turns a curve into the positions of a timed flight. Each public method wraps its point formula
 * in a lambda, and Sample evaluates it at evenly spaced values of t.
 */
#include "game/data/levels/bezier_curve.h"

#include "platform/scene/time.h"

namespace {

template <class Function>
std::vector<Vec2> Sample(float totalTime, Function pointAt) {
    // Rounds down: at 0.02 s per step, 0.05 s gives 2 points, and less than one step gives an
    // empty list.
    int count = static_cast<int>(totalTime / Time::step);
    std::vector<Vec2> points;
    // The last t is count / count, exactly 1, so the path reaches its end point even when the time
    // was rounded down.
    for (int step = 1; step <= count; ++step)
        points.push_back(pointAt(static_cast<float>(step) / static_cast<float>(count)));
    return points;
}

}   // namespace

std::vector<Vec2> BezierCurve::GetLinearBezierCurve(float totalTime, Vec2 p0, Vec2 p1) {
    return Sample(totalTime, [=](float t) { return CalculateLinearBezierPoint(t, p0, p1); });
}

std::vector<Vec2> BezierCurve::GetQuadraticBezierCurve(float totalTime, Vec2 p0, Vec2 p1, Vec2 p2) {
    return Sample(totalTime, [=](float t) { return CalculateQuadraticBezierPoint(t, p0, p1, p2); });
}

std::vector<Vec2> BezierCurve::GetCubicBezierCurve(float totalTime, Vec2 p0, Vec2 p1, Vec2 p2, Vec2 p3) {
    return Sample(totalTime, [=](float t) { return CalculateCubicBezierPoint(t, p0, p1, p2, p3); });
}
