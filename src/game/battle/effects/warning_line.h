#pragma once

#include "platform/graphics/beam.h"

// Shows where an attack will strike, and shrinks to zero width until it does. Its node is active only during a warning.
class WarningLine : public Beam {
public:
    // `from` and `to` are in world space; `width` is the initial width in units. Overlapping calls share the line and
    // shrink it faster.
    CoroutineHandle Warn(Vec2 from, Vec2 to, float width, float seconds);
    // The same at a constant width, until the caller deactivates the node. Call it every frame to follow an aim.
    void Show(Vec2 from, Vec2 to, float width);

protected:
    void OnHide() override { width = 0; }

private:
    Coroutine Shrink(float perSecond);
    PROPERTIES(Beam)
};
