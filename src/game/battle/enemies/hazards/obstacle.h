#pragma once

#include "game/data/levels/obstacle_object.h"
#include "platform/scene/node.h"

struct Difficult;

// A group of barriers that is part of a formation or falls with it.
class Obstacle : public Component {
public:
    void Init(const ObstacleObject&, const Difficult&) {}
    void FallingDown(bool) {}
    PROPERTIES(Component)
};
