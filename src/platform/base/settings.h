#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "platform/base/math.h"

namespace engine {

struct FontFace {
    std::string file;
    int collectionIndex = 0;   // face index within a font collection
    float dilation = 0;        // ems added to each side of a stroke
    bool hangulOnly = false;   // skipped for all other characters
};

// Everything that the engine has to know about the game that runs on it.
struct EngineSettings {
    std::string title;        // of the window and of notifications
    std::string dataFolder;   // for saves and preferences, relative to the user's data directory
    Vec2 canvasSize;          // the smallest canvas, in canvas units
    float maxAspect = 1;      // width / height of the view; a wider window gets bars at the sides

    // Resource paths.
    std::string icon;              // a PNG, for the window
    std::string atlasFile;         // any one atlas; all the atlases in its folder are loaded
    std::string collisionLayers;   // the layers and their collision matrix
    std::string busyPrefab;        // the spinner on a busy button

    // One fallback chain for each Typeface, in the enum's order. None may be empty.
    std::array<std::vector<FontFace>, 3> typefaces;

    struct Skin {
        Color textOutline, pressedButton, disabledButton, disabledText, sideBars;
        std::map<std::string, uint32_t, std::less<>> textColors;   // 0xRRGGBB, by the name used in colour tags
    } skin;
};

// Call once, before any other use of the engine.
void SetEngineSettings(EngineSettings settings);
const EngineSettings& GetEngineSettings();

}   // namespace engine
