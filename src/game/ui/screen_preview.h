#pragma once

#include "game/session/ui_player_infor.h"
#include "game/ui/base_layer.h"

// One state of a screen or popup that can be opened by itself. `skyrovant --screen NAME` shows it, and the layout test
// checks it in every language. Each screen registers its previews at the end of its own source file:
//
//     SCREEN_PREVIEW(.name = "quit", .open = PreviewPopup<QuitPopup>)
struct ScreenPreview {
    std::string name;   // unique, in snake_case
    std::string scene = "HomeScene";
    int levelsWon = 24;                     // campaign progress, which unlocks features
    int level = 3;                          // the selected level, for battle scenes
    MODE_PLAY mode = MODE_PLAY::CAMPAIGN;   // likewise
    void (*prepare)() = nullptr;            // further set-up before the scene loads
    const Node* (*open)() = nullptr;        // opens the screen and returns the node whose texts are checked
    float settleTime = 0.4f;                // s from `open` until everything has appeared

    static constexpr float openDelay = 0.3f;   // s from loading the scene to `open`

    // Sets up the player's progress. Needs the managers and a temporary save; call it before loading `scene`.
    void Prepare() const;

    static bool Register(ScreenPreview preview);
    // Sorted by name.
    static const std::vector<ScreenPreview>& All();
    // Returns null for an unknown name.
    static const ScreenPreview* Find(std::string_view name);
};

// An `open` function for a layer that needs no set-up.
template <class Layer>
const Node* PreviewPopup() {
    return Layer::OpenPopup()->GetNode();
}

// Puts a prefab on top of the canvas.
const Node* PreviewPrefab(std::string_view path);

// The extra macros expand __LINE__ before pasting it into the variable's name.
#define SCREEN_PREVIEW(...) SCREEN_PREVIEW_AT(__LINE__, __VA_ARGS__)
#define SCREEN_PREVIEW_AT(line, ...) SCREEN_PREVIEW_VARIABLE(line, __VA_ARGS__)
#define SCREEN_PREVIEW_VARIABLE(line, ...) \
    [[maybe_unused]] static const bool screenPreview##line = ScreenPreview::Register({__VA_ARGS__});
