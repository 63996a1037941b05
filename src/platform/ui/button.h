#pragma once

#include "platform/audio/audio_clip.h"
#include "platform/input/touch.h"
#include "platform/scene/tween.h"

namespace engine {

class ButtonSprite;

// Tap button. With a ButtonSprite the face and its children sink when pressed; otherwise the node shrinks slightly. The
// animation runs in real time and never delays the tap.
class Button : public Touchable {
public:
    // Method called on a tap, on the nearest component of this node or an ancestor that has it; the argument is
    // optional.
    std::string calls;
    Json argument;
    std::function<void()> onTap;        // runs after `calls`
    std::function<void(bool)> onHold;   // true after half a second, false on release; a hold is not a tap
    // True on a press and false when it ends, however it ends. Also called while the button is not interactable, for
    // tooltips that explain why.
    std::function<void(bool)> onPress;
    AudioClip sound;

    void Tap();   // simulates a tap

    // While busy, the button shows a spinner instead of its children and ignores presses.
    void SetBusy(bool value);
    bool IsBusy() const { return spinner != nullptr; }

    void OnCreate() override;
    void OnDisable() override;
    void OnTouchBegin(const Finger& finger) override;
    void OnTouchMove(const Finger& finger) override;
    void OnTouchEnd(const Finger& finger) override;
    void OnTouchCancel() override;
    float MinTouchSize() const override { return 88; }

protected:
    void OnInteractableChange() override;
    bool WantsTouchesWhenDisabled() const override { return onPress != nullptr; }

private:
    Coroutine AnimateDepth(float to, float seconds, Ease ease);
    Coroutine DetectHold();
    void SetDepth(float value);
    void SetDown(bool value);

    ButtonSprite* sprite = nullptr;
    float depth = 0;          // 1: pressed
    bool isTouched = false;   // onPress has been told of a press
    bool isPressed = false;
    bool isDown = false;   // pressed, and the finger is still over the button
    bool isHeld = false;   // pressed too long to count as a tap
    CoroutineHandle pressAnimation, holdTimer;

    Ref<Node> spinner;
    std::vector<Ref<Node>> hiddenChildren;   // while busy
    Vec2 savedSize;

    PROPERTIES(Touchable, calls, argument, sound)
};

// Calls a method on the nearest component of the node or an ancestor that has it. Logs an error and returns false if
// there is none.
bool CallInParents(Node& node, const std::string& method, const Json& argument);

}   // namespace engine
