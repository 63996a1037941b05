#pragma once

#include "platform/graphics/visual.h"

namespace engine {

// A highlight that sweeps over a button every few seconds, in real time. Hidden while the button is disabled.
class Glint : public Component {
public:
    float period = 4, duration = 0.7f;   // s
    float brightness = 0.55f;

    void OnCreate() override;
    void AnimationUpdate() override;

private:
    Visual* light = nullptr;
    PROPERTIES(Component, period, duration, brightness)
};

}   // namespace engine
