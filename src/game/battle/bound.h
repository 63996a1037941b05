#pragma once

#include <array>

#include "platform/base/math.h"

// A box that lies somewhere beside the place it belongs to.
struct Bound {
    float width = 0, height = 0;   // half of what it measures
    Vec2 offset;

    float Width() const { return 2 * width; }
    float Height() const { return 2 * height; }
    void SetWidth(float value) { width = value / 2; }
    void SetHeight(float value) { height = value / 2; }

    // Upper left, upper right, lower left, lower right.
    std::array<Vec2, 4> GetBox(Vec2 position) const {
        Vec2 middle = position + offset;
        return {middle + Vec2{-width, height}, middle + Vec2{width, height}, middle - Vec2{width, height},
                middle + Vec2{width, -height}};
    }
    // Boxes that touch count too.
    bool CheckCollision(Vec2 myPosition, Vec2 bPosition, const Bound& boundB) const {
        Vec2 apart = bPosition + boundB.offset - myPosition - offset;
        return std::abs(apart.x) <= width + boundB.width && std::abs(apart.y) <= height + boundB.height;
    }
};
