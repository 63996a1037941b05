#pragma once

#include "platform/audio/audio_clip.h"
#include "platform/input/touch.h"

namespace engine {

class Plate;

// Tap button. With a ButtonSprite the face and its children sink when pressed; otherwise the node shrinks slightly. The
// animation runs in real time and never delays the tap.
class Button : public Touchable {
public:
    // Method called on a tap, on the nearest component of this node or an ancestor that has it; the argument is
    // optional.
    std::string calls;
    Json with;
    std::function<void()> tapped;     // runs after `calls`
    std::function<void(bool)> held;   // true after half a second, false on release; a hold is not a tap
    AudioClip sound;

    void Tap();   // simulates a tap

    // While busy, the button shows a spinner instead of its children and ignores presses.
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
    bool isDown = false;   // pressed, and the finger is still over the button
    bool isHeld = false;   // pressed too long to count as a tap
    Running motion, holding;

    Ref<Node> busy;
    std::vector<Ref<Node>> hidden;   // while busy
    Vec2 authoredSize;

    AUTHORED(Touchable, calls, with, sound)
};

// Calls a method on the nearest component of the node or an ancestor that has it. Logs an error and returns false if
// there is none.
bool CallAbove(Node& node, const std::string& method, const Json& argument);

}   // namespace engine
