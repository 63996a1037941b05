/*
 * Describes the game to the engine in one value: window title, data folder, canvas, fonts and
 * interface colours. The font faces are built first and then combined into fallback lists, one for
 * each typeface.
 */
#include "game/app/engine_settings.h"

EngineSettings GameEngineSettings() {
    const FontFace jura{.file = "Fonts/Jura-Bold.otf", .dilation = 0.022f};
    const FontFace bold{.file = "Fonts/NotoSansDisplay-Bold.ttf", .dilation = 0.009f};
    const FontFace regular{.file = "Fonts/NotoSansDisplay-Regular.ttf", .dilation = 0.009f};
    // Han characters use their Japanese forms; Hangul has its own face in the same collection.
    const FontFace japaneseBold{.file = "Fonts/NotoSansCJK-Bold.ttc"};
    const FontFace japaneseRegular{.file = "Fonts/NotoSansCJK-Regular.ttc"};
    // Takes its file from the Japanese face, which therefore has to be declared first. The Hangul
    // limit lets this face stand ahead of the Japanese one in the lists below without taking over
    // Han characters.
    const FontFace koreanBold{.file = japaneseBold.file, .collectionIndex = 1, .hangulOnly = true};
    const FontFace koreanRegular{.file = japaneseRegular.file, .collectionIndex = 1, .hangulOnly = true};
    constexpr Color navy{0.039f, 0.055f, 0.102f, 1};

    // Designated initializers must follow the order in which the struct declares its fields. The
    // aspect limit is written 3.0f / 4 because 3 / 4 in integers would be 0; the canvas itself has
    // 720 / 1280 = 0.5625. Skin colours are fractions from 0 to 1, whereas the text colours are
    // packed as hexadecimal RGB, so red is 255, 77, 94.
    return {
        .title = "Skyrovant",
        .dataFolder = "skyrovant/files",   // older versions kept their saves next to "files"
        .canvasSize = {720, 1280},
        .maxAspect = 3.0f / 4,
        .icon = "Icon.png",
        .atlasFile = "Art/Menu.atlas",
        .collisionLayers = "Data/layers.json",
        .busyPrefab = "UI/Kit/Busy",
        .typefaces = {{
            {jura, bold, koreanBold, japaneseBold},      // titles and gold buttons
            {bold, koreanBold, japaneseBold},            // labels and numbers
            {regular, koreanRegular, japaneseRegular},   // body text
        }},
        .skin = {.textOutline = navy,
                 .pressedButton = navy,
                 .disabledButton = {0.204f, 0.251f, 0.388f, 1},
                 .disabledText = {0.682f, 0.733f, 0.831f, 1},
                 .sideBars = {0.02f, 0.027f, 0.059f, 1},
                 .textColors = {{"red", 0xFF4D5E},
                                {"green", 0x5CF0A8},
                                {"gold", 0xFFC83D},
                                {"cyan", 0x35D6FF},
                                {"orange", 0xFF8A3D},
                                {"magenta", 0xFF3D8F},
                                {"violet", 0x9A70FF},
                                {"steel", 0xC9D4E8},
                                {"white", 0xF4F8FF}}},
    };
}
