#pragma once

#include <vector>

class Visual;

// What the player sees.
class View {
public:
    // What stands on the canvases, in the order in which it is drawn: the last one that a finger touches gets it.
    static std::vector<Visual*> OnCanvas();

    // Called by the frame.
    static void TellVisible();
    static void Draw();
};
