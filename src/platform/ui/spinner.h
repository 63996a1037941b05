#pragma once

#include "platform/scene/component.h"

namespace engine {

// Loading indicator: rotates its node continuously, in real time.
class Spinner : public Component {
public:
    float speed = -360;   // degrees/s
    void AnimationUpdate() override;
    PROPERTIES(Component, speed)
};

}   // namespace engine
