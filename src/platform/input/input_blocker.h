#pragma once

#include "platform/scene/component.h"

namespace engine {

// While one is active, no widget receives touches, not even from a finger that was already down, and keys are dropped.
class InputBlocker : public Component {
public:
    // A curtain between two scenes isn't part of the UI: a finger pressed on it steers as soon as it is gone.
    bool isCurtain = false;

    static bool IsBlocking() { return activeCount > 0; }

    void OnEnable() override { ++activeCount; }
    void OnDisable() override { --activeCount; }

private:
    static inline int activeCount = 0;
    PROPERTIES(Component, isCurtain)
};

}   // namespace engine
