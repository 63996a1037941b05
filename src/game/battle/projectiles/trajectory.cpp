/*
 * Works out headings and paths for things in flight. TurnTowards, SteerTowards and Bounce each
 * give a new heading and leave the moving to the caller, while LobPath computes a whole curve in
 * advance, in the form that FollowPoints plays back.
 */
#include "game/battle/projectiles/trajectory.h"

#include "game/data/levels/bezier_curve.h"
#include "game/data/static.h"

namespace {

constexpr float minSteerDistance = 1;   // units
constexpr float snapAngle = 1;          // degrees; smaller errors snap to the target

float Tan(float degrees) { return std::tan(degrees / degreesPerRadian); }

}   // namespace

Vec2 TurnTowards(Vec2 heading, Vec2 wanted, float maxDegrees) {
    // Wrapping picks the shorter way round: from 170 to -170 degrees the raw difference of -340
    // becomes 20.
    return heading.Rotated(std::clamp(WrapAngle(wanted.Angle() - heading.Angle()), -maxDegrees, maxDegrees))
        .Normalized();
}

Vec2 SteerTowards(Vec2 heading, Vec2 toTarget, float maxTurn) {
    if (toTarget.Length() <= minSteerDistance) return heading;
    toTarget = toTarget.Normalized();
    // A zero heading can't be rotated, so it takes the target's direction at once.
    if (heading == Vec2{} || std::abs(WrapAngle(toTarget.Angle() - heading.Angle())) < snapAngle) return toTarget;
    return heading.Rotated(Static::AngleDir(heading, toTarget) > 0 ? -maxTurn : maxTurn).Normalized();
}

// Mirrors the direction, then checks the angle between the old and new ones. For example, 85
// degrees into the top with a `minAngle` of 30 mirrors to -85, a turn of 170 that is 10 short of
// straight back. The sideways part becomes tan(30 - 5) of the vertical one, so it leaves 25
// degrees off the vertical instead of 5. copysign keeps the side it was heading for.
Vec2 Bounce(Vec2 direction, Wall wall, float minAngle) {
    Vec2 result = direction * (wall == Wall::Side ? Vec2{-1, 1} : Vec2{1, -1});
    const float turn = std::abs(WrapAngle(result.Angle() - direction.Angle()));
    if (wall == Wall::Side && turn < minAngle)
        result.y = std::copysign(direction.x * Tan(minAngle - turn / 2), result.y);
    if (wall == Wall::TopOrBottom && 180 - turn < minAngle)
        result.x = std::copysign(direction.y * Tan(minAngle - (180 - turn) / 2), result.x);
    return result.Normalized();
}

std::vector<Vec2> LobPath(Vec2 from, Vec2 direction, Vec2 to, float speed) {
    const float distance = Distance(from, to);
    // A throw of 9 units at 3 units/s takes 3 s and has its control point 3 units along
    // `direction`.
    return BezierCurve::GetQuadraticBezierCurve(distance / speed, from,
                                                Static::GetPointFromPoint(distance / 3, direction, from), to);
}

Coroutine FollowPoints(Ref<Node> node, std::vector<Vec2> points, bool faceMotion) {
    for (Vec2 point : points) {
        // The node may be destroyed during a wait, so it is checked before each point.
        if (!node) break;
        if (faceMotion) Static::LookAtDirection2D(*node, point);
        node->SetWorldPosition(point);
        do co_await NextFrame{};
        while (Time::Delta() <= 0);
    }
}
