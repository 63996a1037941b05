#pragma once

#include "platform/scene/stage.h"

// Prepares the data while the first picture stands, and stays for as long as the game runs.
class AssetLoader : public Component {
public:
    static constexpr int gameVersion = 60;   // of this build, as the published one is counted

    static AssetLoader* Instance() { return instance; }
    bool isLoaded = false;   // the player's save and all tables are there

    void Created() override;
    void Started() override;

private:
    Routine InitWhenInternetOn();
    Routine CheckNewGameVersion();
    Routine OfferRestore();

    static inline Ref<AssetLoader> instance;
    AUTHORED(Component)
};
