#pragma once

#include "platform/input/touch.h"

namespace engine {

class Progress;

// Selects a value in a range by dragging the knob or touching the track.
class Slider : public Touchable {
public:
    float from = 0, to = 1;
    bool whole = false;   // round the value
    std::function<void(float)> changed;
    std::string calls;   // method called with the value; see CallInParents

    float Value() const { return value; }
    void Set(float newValue);   // doesn't notify

    void Created() override { Set(value); }
    void LateFrame() override { PlaceKnob(); }
    void Pressed(const Finger& finger) override { Follow(finger); }
    void Dragged(const Finger& finger) override { Follow(finger); }
    bool WantsDrag(Vec2 direction) const override { return std::abs(direction.x) >= std::abs(direction.y); }
    float LeastReach() const override { return 88; }

private:
    void Follow(const Finger& finger);
    void PlaceKnob();

    float value = 0;
    Node* knob = nullptr;
    Progress* bar = nullptr;
    float inset = 16;   // minimum distance from the knob's centre to either end
    AUTHORED(Touchable, from, to, whole, value, calls, knob, bar, inset)
};

}   // namespace engine
