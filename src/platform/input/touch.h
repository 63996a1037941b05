#pragma once

#include <vector>

#include "platform/scene/node.h"

namespace engine {

class Touchable;
class Visual;

// A finger on the screen, or the mouse while its button is down. Positions are in world space, even on canvases.
struct Finger {
    int id = 0;   // stable from press to release
    Vec2 position, start;
    Vec2 delta;                  // movement this frame
    bool isNew = false;          // pressed this frame
    bool isReleased = false;     // released this frame; removed in the next
    bool overCanvas = false;     // pressed on the UI, so gameplay ignores it
    bool isAccidental = false;   // the second click of a double click: it may drag, but taps nothing
    Ref<Touchable> owner;        // receives its events; may be null
};

// Touch state, fed by WindowEvents or by a test:
//
//     Touch::Press(button->GetNode()->WorldPosition());
//     Touch::Release();
class Touch {
public:
    static const std::vector<Finger>& Fingers();
    // The first finger that isn't on the UI, or null. While input is blocked there is none.
    static const Finger* SteeringFinger();
    // Whether any finger was pressed on the UI, or whether a touch at `position` would hit it.
    static bool IsOverCanvas();
    static bool IsOverCanvas(Vec2 position) { return VisualAt(position) != nullptr; }

    // Queue input for the next frame. A release happens at the finger's last position.
    static void Press(Vec2 position, int finger = 0);
    static void Move(Vec2 position, int finger = 0);
    static void Release(int finger = 0);
    // Turns the mouse wheel over a position. Positive steps scroll towards the end of the content.
    static void Wheel(Vec2 position, float steps);
    // Cancels all touches without triggering taps, e.g. when the window loses focus.
    static void CancelAll();

    // The frontmost canvas visual that a touch would hit, and the Touchable that would receive it.
    static Visual* VisualAt(Vec2 position);
    static Touchable* TouchableAt(Vec2 position);

    // Changes a finger's owner, e.g. when a scroll view takes over a drag that began on one of its buttons.
    static void Transfer(int finger, Touchable* to);

    // Delivers the queued events to the widgets. Called once per frame.
    static void Dispatch();
};

// Base class of touch receivers. A press goes to the nearest Touchable on the hit visual's node or its ancestors and
// stops there, even if that one isn't interactable. The finger's later events go to the same receiver.
class Touchable : public Component {
public:
    bool IsInteractable() const { return interactable; }
    void SetInteractable(bool value);
    // True if this and all enclosing FadingGroups are interactable.
    bool AcceptsInput() const;

    virtual void OnTouchBegin(const Finger&) {}
    virtual void OnTouchMove(const Finger&) {}
    virtual void OnTouchEnd(const Finger&) {}
    // The finger was transferred or cancelled, or this component was disabled.
    virtual void OnTouchCancel() {}
    // Returns false to pass the wheel on to the ancestors.
    virtual bool OnWheel(float /*steps*/) { return false; }
    // Whether it claims a drag in this direction. The pressed Touchable is asked first, then its ancestors.
    virtual bool WantsDrag(Vec2) const { return false; }
    // In canvas units. The hit area of a smaller widget is enlarged to this size.
    virtual float MinTouchSize() const { return 0; }

    // Whether a world position is within the hit area expanded by `margin` local units.
    bool HitTest(Vec2 position, float margin = 0) const;

    // Tolerates a finger that has slid off slightly.
    bool IsUnder(const Finger& finger) const { return HitTest(finger.position, 24); }

    void OnDisable() override;

protected:
    virtual void OnInteractableChange() {}
    virtual bool WantsTouchesWhenDisabled() const { return false; }

    // Takes the callback by value because it may destroy its owner.
    template <class... Arguments>
    static void InvokeCallback(std::function<void(Arguments...)> callback,
                               std::type_identity_t<Arguments>... arguments) {
        if (callback) callback(arguments...);
    }

private:
    bool interactable = true;
    PROPERTIES(Component, interactable)
};

}   // namespace engine
