#pragma once

#include <string>
#include <vector>

namespace engine {

enum class Key : uint8_t { Back, Enter, Erase, EraseNext, Left, Right, Up, Down, First, Last, Paste, Count };

// One press of a key, or what was typed: a letter may take several keys and be shown while it is put together.
struct Stroke {
    Key key = Key::Count;
    std::string text;
    bool isDraft = false;   // still being put together; the next stroke replaces it
};

// The keyboard, and the phone's back key, which is Escape too.
class Keys {
public:
    static bool WasPressed(Key key);   // in this frame, and not used up by an input field
    static bool IsDown(Key key);
    // In this frame, in their order.
    static const std::vector<Stroke>& Strokes();
    // What has been answered to: nobody else sees it.
    static void UseUp();

    // Taken up by the next frame, as the window reports them or a test sets them.
    static void Press(Key key);
    static void Lift(Key key);
    static void Type(std::string text);
    static void Draft(std::string text);

    // Called by the frame.
    static void Advance();
};

}   // namespace engine
