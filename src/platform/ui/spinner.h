#pragma once

#include "platform/scene/component.h"

namespace engine {

// Turns for ever: something is being waited for. In real time.
class Spinner : public Component {
public:
    float speed = -360;   // degrees a second
    void Animate() override;
    AUTHORED(Component, speed)
};

}   // namespace engine
