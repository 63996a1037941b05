#pragma once

#include "platform/scene/component.h"

namespace engine {

// While one is active, no widget receives touches, not even from a finger that was already down, and keys are dropped.
class InputBlocker : public Component {
public:
    static bool IsBlocking() { return activeCount > 0; }

    void OnEnable() override { ++activeCount; }
    void OnDisable() override { --activeCount; }

private:
    static inline int activeCount = 0;
    PROPERTIES(Component)
};

}   // namespace engine
