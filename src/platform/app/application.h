#pragma once

#include <string>

#include "platform/app/scripted_run.h"

namespace engine {

// The game as players have it: a window, its frames and what the player does, until they leave.
class Application {
public:
    // What the program gives back to the system: 0 when all went well.
    static int Run(const std::string& firstScene, const ScriptedRun& script = {});
    // At the end of this frame, as when the player closes the window.
    static void Leave() { isLeaving = true; }
    static bool IsLeaving() { return isLeaving; }

private:
    static inline bool isLeaving = false;
};

}   // namespace engine
