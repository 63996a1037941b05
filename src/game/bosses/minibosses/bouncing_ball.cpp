#include "game/bosses/minibosses/bouncing_ball.h"

#include "game/battle/projectiles/trajectory.h"
#include "game/data/static.h"

void BouncingBall::Advance(float seconds) {
    position += direction * speed * seconds;
    const Vec2 edge{Static::MaxX() - radius, Static::MaxY() - radius};
    // A ball that is beyond an edge because it has grown may already be on its way back.
    if (std::abs(position.x) > edge.x && position.x * direction.x > 0)
        direction = Bounce(direction, Wall::Side, minBounceAngle);
    if (std::abs(position.y) > edge.y && position.y * direction.y > 0)
        direction = Bounce(direction, Wall::TopOrBottom, minBounceAngle);
    position = {std::clamp(position.x, -edge.x, edge.x), std::clamp(position.y, -edge.y, edge.y)};
}
