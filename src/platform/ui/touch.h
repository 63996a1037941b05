#pragma once

class Touch {
public:
    // Called by the frame: presses and lifts go to the widgets under the finger.
    static void Route();
};
