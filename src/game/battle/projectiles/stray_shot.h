#pragma once

#include "platform/scene/node.h"

// Gives the shot on which it stands back to the pool when that has left the screen for good.
class StrayShot : public Component {
public:
    void PhysicsStep() override;

private:
    int steps = 0;
    Vec2 last, way;   // where it was when looked at last, and how it had come there
    AUTHORED(Component)
};
