#pragma once

// What the player sees.
class View {
public:
    // Called by the frame.
    static void TellVisible();
    static void Draw();
};
