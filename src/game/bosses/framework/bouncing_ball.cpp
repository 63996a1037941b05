#include "game/bosses/framework/bouncing_ball.h"

#include "game/battle/projectiles/trajectory.h"
#include "platform/graphics/camera.h"

bool BouncingBall::Advance(float seconds) {
    position += direction * speed * seconds;
    const Rect bounds = Camera::PlayArea().Expanded(-radius);
    // A ball that is beyond an edge because it has grown may already be on its way back.
    if (std::abs(position.x) > bounds.max.x && position.x * direction.x > 0)
        direction = Bounce(direction, Wall::Side, minBounceAngle);
    const bool hitsTopOrBottom = std::abs(position.y) > bounds.max.y && position.y * direction.y > 0;
    if (hitsTopOrBottom) direction = Bounce(direction, Wall::TopOrBottom, minBounceAngle);
    position = bounds.ClosestPoint(position);
    return hitsTopOrBottom;
}
