#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "platform/base/math.h"

namespace engine {

// The window that the game is drawn in, until the program ends. SDL_VIDEODRIVER=offscreen does without a screen.
class Window {
public:
    // False, with a line in the log, when there is no way to draw; the game can go on without pictures.
    static bool Open(const std::string& title, int width, int height);
    static bool IsOpen();

    static Vec2 Size();   // pixels; 720 x 1280 before it is open
    static void Resize(int width, int height);

    // Or else the device may darken the screen when nobody touches it.
    static void KeepAwake(bool value);

    // Clears it for a new picture. False when there is no window.
    static bool BeginPicture();
    // Shows what has been drawn.
    static void Present();
    // Draws what stands now and gives its texels from the upper left: red, green, blue, alpha.
    static std::vector<uint8_t> ReadPicture();
    // Draws what stands now and writes it as PNG.
    static bool SavePicture(const std::filesystem::path& file);
};

}   // namespace engine
