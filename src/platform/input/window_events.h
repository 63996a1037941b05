#pragma once

#include <string>

#include "platform/base/math.h"

namespace engine {

// What the player does with the window: fingers, mouse, keys, typing, and leaving.
class WindowEvents {
public:
    // Passes on all that has happened since the last call. False when the player wants to quit.
    static bool Take();

    // Shows the phone's keyboard; `room` is what has to stay in sight, in the world.
    static void BeginTyping(const Box& room);
    static void EndTyping();
    static std::string Clipboard();
};

}   // namespace engine
