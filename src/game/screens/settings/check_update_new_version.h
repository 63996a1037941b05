#pragma once

#include "game/core/singleton.h"

// Asks once a run, on the home screen, whether to fetch a newer version or the application that has taken this one's
// place.
class CheckUpdateNewVersion : public TSingleton<CheckUpdateNewVersion> {
public:
    enum class Pending { Nothing, Update, PackageChange };
    Pending isUpdateAvailable = Pending::Nothing;
    bool isShowUpdate = false;   // has been asked, or the chance has passed

    void Created() override;
    void Started() override;

private:
    Routine FollowScenes();
    Routine ShowUpdate(float time);
    void Tell(Pending what, const std::string& package);

    std::string sceneShow = "MainHome";
    std::string packageChange;
    AUTHORED(TSingleton<CheckUpdateNewVersion>, sceneShow)
};
