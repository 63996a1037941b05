#pragma once

#include "platform/scene/tween.h"

namespace engine {

// A bar that fills from the left.
class ProgressBar : public Component {
public:
    float Fraction() const { return fraction; }
    void Set(float value);                                // 0..1
    Tween AnimateTo(float value, float seconds = 0.6f);   // in real time

    void OnCreate() override { UpdateFill(); }
    void LateUpdate() override { UpdateFill(); }

private:
    void UpdateFill();

    float fraction = 0;
    Node* fill = nullptr;   // its Layout must be anchored left
    float inset = 4;        // on each side of the fill
    float minWidth = 16;    // a narrower fill would distort its nine-slice
    PROPERTIES(Component, fraction, fill, inset, minWidth)
};

}   // namespace engine
