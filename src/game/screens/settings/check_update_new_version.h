#pragma once

#include "game/core/singleton.h"

// Offers once per run, on the home screen, to install a newer version or the app that replaces this one. The published
// version table tells of either; a server that refuses this version does too.
class CheckUpdateNewVersion : public TSingleton<CheckUpdateNewVersion> {
public:
    enum class Pending { Nothing, Update, PackageChange };
    Pending isUpdateAvailable = Pending::Nothing;
    bool isShowUpdate = false;   // already offered, or too late to offer

    void OnCreate() override { KeepFirstInstance(); }
    void Start() override;

private:
    Coroutine WatchSceneChanges();
    Coroutine ShowUpdate(float time);
    void SetPendingUpdate(Pending pending, const std::string& package);

    std::string sceneShow = "HomeScene";
    std::string packageChange;
    PROPERTIES(TSingleton<CheckUpdateNewVersion>, sceneShow)
};
