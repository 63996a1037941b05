#pragma once

#include <vector>

#include "platform/scene/node.h"

namespace engine {

class Touchable;
class Visual;

// One finger on the screen, or the mouse with its button down. Places are the world's, on canvases too.
struct Finger {
    int number = 0;   // the same from the press to the lift
    Vec2 place, start;
    Vec2 moved;                // in this frame
    bool isNew = false;        // put down in this frame
    bool isLifted = false;     // lifted in this frame; gone in the next
    bool overCanvas = false;   // put down on a canvas's picture: no matter of the battle
    Ref<Touchable> holder;     // what answers to it; none when nothing does
};

// All fingers, as the window reports them or as a test sets them:
//
//     Touch::Press(button->GetNode()->Position());
//     Touch::Lift();
class Touch {
public:
    static const std::vector<Finger>& Fingers();
    // The first of them that isn't over a canvas: it steers the ship.
    static const Finger* Steering();
    // Whether any finger was put down on a canvas, or what one would touch at a place.
    static bool IsOverCanvas();
    static bool IsOverCanvas(Vec2 place) { return VisualAt(place) != nullptr; }

    // Taken up by the next frame. A lift takes place where the finger was last.
    static void Press(Vec2 place, int finger = 0);
    static void Move(Vec2 place, int finger = 0);
    static void Lift(int finger = 0);
    // Lifts all fingers without pressing anything: the application has lost them.
    static void LoseAll();

    // The frontmost picture on the canvases that a finger would touch.
    static Visual* VisualAt(Vec2 place);
    static Touchable* TouchableAt(Vec2 place);

    // Gives a finger to another holder: a scroll view takes over a drag that began on one of its buttons.
    static void Hand(int finger, Touchable* to);

    // Called by the frame: presses and lifts go to the widgets under the finger.
    static void Route();
};

// What answers to fingers. A press goes to the nearest one at or above the picture that was touched, and no further,
// also when that is off; what follows goes where the press went.
class Touchable : public Component {
public:
    bool IsInteractable() const { return interactable; }
    void SetInteractable(bool value);
    // It and all fading groups above it.
    bool TakesPresses() const;

    virtual void Pressed(const Finger&) {}
    virtual void Dragged(const Finger&) {}
    virtual void Lifted(const Finger&) {}
    // Another one has taken the finger over, or this one was switched off: nothing was meant.
    virtual void Lost() {}
    // Whether a drag in this direction is its own. Those above the one that was pressed are asked from below.
    virtual bool WantsDrag(Vec2) const { return false; }
    // In canvas units; a finger that misses a smaller one by a little still finds it.
    virtual float LeastReach() const { return 0; }

    // Whether a place lies on it, or at most so many of its units beside it.
    bool Reaches(Vec2 place, float beside = 0) const;

    // A finger that has slid off by a little still means it.
    bool IsUnder(const Finger& finger) const { return Reaches(finger.place, 24); }

    void Disabled() override;

protected:
    virtual void InteractableChanged() {}

    // The callback is a copy, since what it does may end its owner.
    template <class... Arguments>
    static void Tell(std::function<void(Arguments...)> callback, std::type_identity_t<Arguments>... arguments) {
        if (callback) callback(arguments...);
    }

private:
    bool interactable = true;
    AUTHORED(Component, interactable)
};

}   // namespace engine
