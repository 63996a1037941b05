#pragma once

#include <string>
#include <utility>

#include "platform/app/scripted_run.h"

namespace engine {

// Opens the window and runs the main loop until the player quits.
class Application {
public:
    // Returns the process exit code: 1 if the game cannot start, or if a scripted run has logged an error.
    static int Run(const std::string& firstScene, const ScriptedRun& script = {});
    // Quits at the end of this frame, as if the window had been closed.
    static void Quit() { isQuitting = true; }
    static bool TakeQuitRequest() { return std::exchange(isQuitting, false); }
    // Shows a system dialog, if there is a display, and waits until it is closed.
    static void ShowErrorBox(const std::string& message);

private:
    static inline bool isQuitting = false;
};

}   // namespace engine
