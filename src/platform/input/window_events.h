#pragma once

#include <string>

#include "platform/base/math.h"

namespace engine {

// Translates SDL events: touch, mouse, keys, text input, focus and quit.
class WindowEvents {
public:
    // Forwards all pending events. Returns false when the player wants to quit.
    static bool Poll();

    // Shows the on-screen keyboard. `field` is the world-space rect that must stay visible.
    static void BeginTyping(const Rect& field);
    static void EndTyping();
    static std::string Clipboard();
};

}   // namespace engine
