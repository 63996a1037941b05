#pragma once

#include "game/data/levels/obstacle_object.h"
#include "platform/scene/node.h"

class Barrier;
struct Difficult;

// A group of barriers that stands until its wave ends, or falls through the screen.
class Obstacle : public Component {
public:
    // Builds the group, hidden.
    void Init(const ObstacleObject& record, const Difficult& difficult);
    // A standing group shows at once, a falling one when it nears the screen.
    void FallingDown(bool falling);

    void OnEnable() override;

private:
    Coroutine Fall();
    void ShowChildren(bool value);
    void OnWaveEnd() { ClearAndDisappear(true); }
    void ClearAndDisappear(bool spawnExplode);

    std::map<int, Ref<Barrier>> barriers;   // by node id
    float fallingSpeed = 1;                 // units/s
    float top = 0, bottom = 0;              // its extent, in local space
    PROPERTIES(Component)
};
