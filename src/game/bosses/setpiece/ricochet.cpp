/*
 * Moves a point in a straight line and turns it back at the edges of a box, the sides first and
 * then top and bottom, so one call can bounce off both in a corner.
 */
#include "game/bosses/setpiece/ricochet.h"

namespace {

// Degrees between a direction and the vertical, from 0 to 90.
float Tilt(Vec2 direction) { return Vec2{std::abs(direction.y), std::abs(direction.x)}.Angle(); }

Vec2 WithSigns(Vec2 vector, Vec2 signs) { return {std::copysign(vector.x, signs.x), std::copysign(vector.y, signs.y)}; }

}   // namespace

bool Ricochet::Advance(float distance, Vec2 halfSize, float minAngle) {
    position += direction * distance;
    if (std::abs(position.x) > halfSize.x) {
        // Points inwards whatever the sign was, so a direction that already leads back isn't
        // flipped out again.
        direction.x = std::copysign(direction.x, -position.x);
        if (float tilt = Tilt(direction); 2 * tilt < minAngle)
            direction = WithSigns(FromAngle(minAngle - tilt), direction);
        position.x = std::copysign(halfSize.x, position.x);
    }
    if (std::abs(position.y) <= halfSize.y) return false;
    direction.y = std::copysign(direction.y, -position.y);
    // With a minAngle of 30, a tilt of 10 becomes 30 - 10 = 20, and one of 15 or more stays.
    if (float tilt = Tilt(direction); 2 * tilt < minAngle)
        direction = WithSigns(FromAngle(90 - (minAngle - tilt)), direction);
    position.y = std::copysign(halfSize.y, position.y);
    return true;
}
