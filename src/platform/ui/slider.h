#pragma once

#include "platform/input/touch.h"
#include "platform/ui/progress_bar.h"

namespace engine {

// Selects a value in a range by dragging the knob or touching the track.
class Slider : public Touchable {
public:
    float from = 0, to = 1;
    bool integer = false;   // round the value
    std::function<void(float)> onChange;
    std::string calls;   // method called with the value; see CallInParents

    float Value() const { return value; }
    void Set(float newValue);   // doesn't notify

    void OnCreate() override { Set(value); }
    void LateUpdate() override { UpdateKnob(); }
    void OnTouchBegin(const Finger& finger) override { Follow(finger); }
    void OnTouchMove(const Finger& finger) override { Follow(finger); }
    bool WantsDrag(Vec2 direction) const override { return std::abs(direction.x) >= std::abs(direction.y); }
    float MinTouchSize() const override { return 88; }

private:
    void Follow(const Finger& finger);
    void UpdateKnob();

    float value = 0;
    Optional<Node*> knob;
    Optional<ProgressBar*> bar;
    float inset = 16;   // minimum distance from the knob's centre to either end
    PROPERTIES(Touchable, from, to, integer, value, calls, knob, bar, inset)
};

}   // namespace engine
