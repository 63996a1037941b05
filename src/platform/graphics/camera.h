#pragma once

#include "platform/base/math.h"

namespace engine {

// How many canvas units make one of the world's.
constexpr float canvasUnits = 128;

// Looks at the origin. At 9:16 it shows 5.625 x 10 units; taller screens keep the width and gain height, wider ones
// keep the height and gain width.
class Camera {
public:
    static Vec2 Size();         // of what it shows, in units
    static Box PlayArea();      // what it shows when it stands still
    static Vec2 CanvasSize();   // 720 x 1280 at 9:16, in canvas units

    // How far a blow has moved the picture of the world, the canvas stays.
    static void SetShake(Vec2 offset);
    static Vec2 Shake();

    // From pixels of the window, counted from its upper left corner, and back.
    static Vec2 FromWindow(Vec2 pixels);
    static Vec2 ToWindow(Vec2 position);
};

}   // namespace engine
