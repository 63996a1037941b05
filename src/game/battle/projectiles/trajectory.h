#pragma once

#include "platform/scene/node.h"

// Flight paths that shots, drones and bosses share.

// Rotates `heading` towards `wanted` by at most `maxDegrees`. Returns a unit vector.
Vec2 TurnTowards(Vec2 heading, Vec2 wanted, float maxDegrees);

// A homing shot's heading after turning by `maxTurn` degrees towards a target at offset `toTarget`. Within one unit of the
// target the heading stays as it is, so that a shot which misses flies on instead of orbiting.
Vec2 SteerTowards(Vec2 heading, Vec2 toTarget, float maxTurn);

enum class Wall { Side, TopOrBottom };
// The direction after bouncing off a wall. A bounce that would run along the wall, or nearly straight back from the top
// or bottom, is widened with `minAngle` degrees. The result is a unit vector.
Vec2 Bounce(Vec2 direction, Wall wall, float minAngle);

// A curve to `to` that leaves `from` along `direction`, with one point per physics step of a flight at `speed` units/s.
std::vector<Vec2> LobPath(Vec2 from, Vec2 direction, Vec2 to, float speed);

// Moves the node by one point per frame, and waits while the game is paused. With `faceMotion`, its +x axis leads.
Coroutine FollowPoints(Ref<Node> node, std::vector<Vec2> points, bool faceMotion);
