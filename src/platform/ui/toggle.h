#pragma once

#include "platform/audio/audio_clip.h"
#include "platform/input/touch.h"

namespace engine {

class Text;

// Stands on or off; each tap turns it over. Also a tab, or one of several choices beside each other.
class Toggle : public Touchable {
public:
    std::function<void(bool)> changed;   // by a tap
    std::string calls;                   // an operation of the nearest component above that has it, with true or false
    bool single = false;                 // one of its siblings is on, always: it is turned off by theirs alone
    AudioClip sound;

    bool IsOn() const { return isOn; }
    void Set(bool value);   // tells nobody
    void Tap();             // as a finger does

    void Created() override;
    void Pressed(const Finger&) override {}
    void Lifted(const Finger& finger) override;
    float LeastReach() const override { return 88; }

private:
    void Show(float share);

    bool isOn = false;
    std::vector<Node*> whenOn, whenOff;   // what is seen in one state alone; it fades
    Text* text = nullptr;                 // of two colours
    Color onColor, offColor;
    Node* knob = nullptr;
    Vec2 travel;   // of the knob, from off to on
    float shown = -1;

    AUTHORED(Touchable, isOn, single, calls, sound, whenOn, whenOff, text, onColor, offColor, knob, travel)
};

}   // namespace engine
