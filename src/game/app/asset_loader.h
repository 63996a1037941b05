#pragma once

#include "platform/scene/scene.h"

// Loads the game data during the splash screen. Persists across scenes.
class AssetLoader : public Component {
public:
    static constexpr int gameVersion = 60;   // this build's number, compared with the published version

    static AssetLoader* Instance() { return instance; }
    bool isLoaded = false;   // the save and all tables are loaded

    void OnCreate() override;
    void Start() override;

private:
    Coroutine InitWhenInternetOn();
    Coroutine CheckNewGameVersion();
    Coroutine OfferRestore();

    static inline Ref<AssetLoader> instance;
    PROPERTIES(Component)
};
