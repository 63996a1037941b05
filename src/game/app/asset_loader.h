#pragma once

#include "game/core/singleton.h"
#include "platform/scene/scene.h"

// Loads the game data during the splash screen. Persists across scenes.
class AssetLoader : public SceneSingleton<AssetLoader> {
public:
    static constexpr int gameVersion = 60;   // this build's number, compared with the published version

    bool isLoaded = false;   // the save and all tables are loaded

    void OnCreate() override { KeepFirstInstance(); }
    void Start() override;

private:
    Coroutine Load();
    Coroutine InitWhenInternetOn();
    Coroutine CheckNewGameVersion();

    PROPERTIES(SceneSingleton)
};
