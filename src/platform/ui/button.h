#pragma once

#include "platform/audio/audio_clip.h"
#include "platform/input/touch.h"

namespace engine {

class Plate;

// Does something when it is tapped. On a Plate its face sinks with all that stands on it; anything else shrinks a
// little. The motion counts real time and never keeps a tap waiting.
class Button : public Touchable {
public:
    // The operation that a tap calls, of the nearest component on or above its node that has it, with a value or none.
    std::string calls;
    Json with;
    std::function<void()> tapped;     // after that
    std::function<void(bool)> held;   // true after half a second, false at the lift; such a press is no tap
    AudioClip sound;

    void Tap();   // as a finger does

    // Its words give way to a turning sign while it waits for an answer; meanwhile presses do nothing.
    void SetBusy(bool value);
    bool IsBusy() const { return busy != nullptr; }

    void Created() override;
    void Disabled() override;
    void Pressed(const Finger& finger) override;
    void Dragged(const Finger& finger) override;
    void Lifted(const Finger& finger) override;
    void Lost() override;
    float LeastReach() const override { return 88; }

protected:
    void InteractableChanged() override;

private:
    Routine Sink(float to, float seconds, Ease ease);
    Routine Hold();
    void SetDepth(float value);
    void SetDown(bool value);

    Plate* plate = nullptr;
    float depth = 0;   // 1: pressed
    bool isPressed = false;
    bool isDown = false;   // and the finger is still on it
    bool isHeld = false;   // for so long that it is no tap any more
    Running motion, holding;

    Ref<Node> busy;
    std::vector<Ref<Node>> hidden;   // while it is busy
    Vec2 authoredSize;

    AUTHORED(Touchable, calls, with, sound)
};

// Calls the operation of the nearest component on or above a node that has it. False, with a line in the log, when
// there is none.
bool CallAbove(Node& node, const std::string& operation, const Json& argument);

}   // namespace engine
