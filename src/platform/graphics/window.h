#pragma once

#include <filesystem>
#include <string>

#include "platform/math.h"

// The window that the game is drawn in. SDL_VIDEODRIVER=offscreen does without a screen.
class Window {
public:
    // False, with a line in the log, when there is no way to draw; the game can go on without pictures.
    static bool Open(const std::string& title, int width, int height);
    static void Close();
    static bool IsOpen();

    static Vec2 Size();   // pixels; 720 x 1280 before it is open
    static void Resize(int width, int height);

    // Shows what has been drawn.
    static void Present();
    // What was drawn last, as PNG.
    static bool SavePicture(const std::filesystem::path& file);
};
