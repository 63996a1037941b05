#pragma once

#include "platform/audio/audio_clip.h"
#include "platform/graphics/text.h"
#include "platform/input/touch.h"
#include "platform/scene/tween.h"

namespace engine {

// An on/off switch that flips on each tap. Also used for tabs and radio buttons.
class Toggle : public Touchable {
public:
    std::function<void(bool)> onChange;   // called on taps only
    std::string calls;                    // method called with the new state; see CallInParents
    bool exclusive = false;               // radio button: only selecting a sibling turns it off
    AudioClip sound;

    bool IsOn() const { return isOn; }
    void Set(bool value);   // doesn't notify
    void Tap();             // simulates a tap

    void OnCreate() override;
    void Start() override { isSeen = true; }
    void OnTouchBegin(const Finger&) override {}
    void OnTouchEnd(const Finger& finger) override;
    float MinTouchSize() const override { return 88; }

private:
    void UpdateVisuals(float t);

    bool isOn = false;
    bool isSeen = false;                  // until then it has nothing to slide from
    std::vector<Node*> whenOn, whenOff;   // nodes shown in one state only; cross-faded
    Optional<Text*> text;                 // tinted with onColor or offColor
    Color onColor, offColor;
    Optional<Node*> knob;
    Vec2 travel;   // of the knob, from off to on
    float blend = -1;
    Tween slide;

    PROPERTIES(Touchable, isOn, exclusive, calls, sound, whenOn, whenOff, text, onColor, offColor, knob, travel)
};

}   // namespace engine
