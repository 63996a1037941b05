#pragma once

#include <string>
#include <vector>

namespace engine {

enum class Key : uint8_t { Back, Enter, Erase, EraseNext, Left, Right, Up, Down, First, Last, Paste, Count };

// A key press or, if `key` is Count, typed text.
struct Stroke {
    Key key = Key::Count;
    std::string text;
    bool isDraft = false;   // unfinished IME text; the next event replaces it
};

// Keyboard state. Key::Back is both Escape and the phone's back key.
class Keys {
public:
    static bool WasPressed(Key key);   // this frame, unless consumed
    static bool IsDown(Key key);
    // This frame's events, in order.
    static const std::vector<Stroke>& Strokes();
    // Discards this frame's events so that nothing else handles them.
    static void UseUp();

    // Queue input for the next frame. Called by WindowEvents and tests.
    static void Press(Key key);
    static void Lift(Key key);
    static void Type(std::string text);
    static void Draft(std::string text);

    // Called once per frame.
    static void Advance();
};

}   // namespace engine
