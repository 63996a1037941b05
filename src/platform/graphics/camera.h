#pragma once

#include "platform/base/math.h"

namespace engine {

// Canvas units per world unit.
constexpr float canvasUnits = 128;

// Looks at the origin. At 9:16 it shows 5.625 x 10 units; taller screens keep the width and gain height, wider ones
// keep the height and gain width, up to the settings' maxAspect.
class Camera {
public:
    static Vec2 Size();         // of the view, in world units
    static Rect PlayArea();     // the view without shake
    static Vec2 CanvasSize();   // 720 x 1280 at 9:16, in canvas units

    // Screen shake offset. It moves the world but not the canvases.
    static void SetShake(Vec2 offset);
    static Vec2 Shake();

    // Convert between window pixels (from the top left) and world positions.
    static Vec2 FromWindow(Vec2 pixels);
    static Vec2 ToWindow(Vec2 position);
};

}   // namespace engine
