#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace engine {

enum class Key : uint8_t { Back, Enter, Tab, Backspace, Delete, Left, Right, Up, Down, Home, End, Paste, Count };

// A key press or, if `key` is Count, typed text.
struct KeyEvent {
    Key key = Key::Count;
    std::string text;
    bool isComposing = false;   // unfinished IME text; the next event replaces it
};

// Keyboard state. Key::Back is both Escape and the phone's back key.
class Keys {
public:
    static bool WasPressed(Key key);   // this frame, unless consumed
    // This frame's events, in order.
    static const std::vector<KeyEvent>& Events();
    // Discards this frame's events so that nothing else handles them.
    static void Consume();

    // Queue input for the next frame. Called by WindowEvents and tests.
    static void Press(Key key, bool isRepeat = false);
    static void Type(std::string text);
    static void Compose(std::string text);

    // Called once per frame.
    static void BeginFrame();
};

}   // namespace engine
