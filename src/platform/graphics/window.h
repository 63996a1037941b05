#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "platform/base/math.h"

namespace engine {

// The game's window, open until the program exits. SDL_VIDEODRIVER=offscreen renders without a display.
class Window {
public:
    // Logs an error and returns false if rendering is unavailable; the game can still run without drawing.
    // A size that doesn't fit the desktop is scaled down.
    static bool Open(const std::string& title, int width, int height);
    static bool IsOpen();
    // False while the player has minimised it.
    static bool IsShown();

    static Vec2 Size();   // pixels; 720 x 1280 before it is open
    // The part of the window that shows the game, in pixels.
    static Rect Viewport();
    static void Resize(int width, int height);

    // Stops the device from dimming the screen while there is no input.
    static void KeepAwake(bool value);

    // Clears the frame buffer. Returns false if there is nothing to draw on.
    static bool BeginFrame();
    // Shows what has been drawn.
    static void Present();
    // Renders the scene and returns RGBA pixels, row by row from the top left.
    static std::vector<uint8_t> CaptureScreenshot();
    // Renders the scene and saves it as a PNG.
    static bool SaveScreenshot(const std::filesystem::path& file);
};

}   // namespace engine
