#pragma once

#include "platform/scene/node.h"

// Returns its shot to the pool once it has left the screen for good.
class StrayShot : public Component {
public:
    void FixedUpdate() override;

private:
    int steps = 0;
    Vec2 lastPosition, lastDelta;   // position at the last check, and displacement since the one before
    PROPERTIES(Component)
};
