#pragma once

#include <array>

#include "platform/base/math.h"

// An axis-aligned box, offset from its owner's position.
struct Bound {
    float width = 0, height = 0;   // half extents
    Vec2 offset;

    float Width() const { return 2 * width; }
    float Height() const { return 2 * height; }

    // Upper left, upper right, lower left, lower right.
    std::array<Vec2, 4> GetBox(Vec2 position) const {
        Vec2 center = position + offset;
        return {center + Vec2{-width, height}, center + Vec2{width, height}, center - Vec2{width, height},
                center + Vec2{width, -height}};
    }
    // Touching edges count as a collision.
    bool CheckCollision(Vec2 myPosition, Vec2 bPosition, const Bound& boundB) const {
        Vec2 delta = bPosition + boundB.offset - myPosition - offset;
        return std::abs(delta.x) <= width + boundB.width && std::abs(delta.y) <= height + boundB.height;
    }
};
