#pragma once

#include "platform/graphics/beam.h"

// Shows where something will strike, and thins away until it does. Its node is only on meanwhile.
class WarningLine : public Beam {
public:
    // In world places; so many units wide at first. Calls that overlap thin the one line together.
    Running Warn(Vec2 from, Vec2 to, float width, float seconds);

protected:
    void Hidden() override { width = 0; }

private:
    Routine Thin(float perSecond);
    AUTHORED(Beam)
};
