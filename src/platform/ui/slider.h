#pragma once

#include "platform/input/touch.h"

namespace engine {

class Progress;

// A value between two, set by dragging a knob or by touching the track.
class Slider : public Touchable {
public:
    float from = 0, to = 1;
    bool whole = false;   // whole numbers only
    std::function<void(float)> changed;
    std::string calls;   // an operation of the nearest component above that has it, with the value

    float Value() const { return value; }
    void Set(float newValue);   // tells nobody

    void Created() override { Set(value); }
    void LateFrame() override { PlaceKnob(); }
    void Pressed(const Finger& finger) override { Follow(finger); }
    void Dragged(const Finger& finger) override { Follow(finger); }
    bool WantsDrag(Vec2 way) const override { return std::abs(way.x) >= std::abs(way.y); }
    float LeastReach() const override { return 88; }

private:
    void Follow(const Finger& finger);
    void PlaceKnob();

    float value = 0;
    Node* knob = nullptr;
    Progress* bar = nullptr;
    float inset = 16;   // how near the knob's middle comes to the ends
    AUTHORED(Touchable, from, to, whole, value, calls, knob, bar, inset)
};

}   // namespace engine
