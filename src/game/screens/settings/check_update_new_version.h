#pragma once

#include "game/core/singleton.h"

// Offers once per run, on the home screen, to install a newer version or the app that replaces this one.
class CheckUpdateNewVersion : public TSingleton<CheckUpdateNewVersion> {
public:
    enum class Pending { Nothing, Update, PackageChange };
    Pending isUpdateAvailable = Pending::Nothing;
    bool isShowUpdate = false;   // already offered, or too late to offer

    void Created() override;
    void Started() override;

private:
    Routine FollowScenes();
    Routine ShowUpdate(float time);
    void Tell(Pending pending, const std::string& package);

    std::string sceneShow = "MainHome";
    std::string packageChange;
    AUTHORED(TSingleton<CheckUpdateNewVersion>, sceneShow)
};
