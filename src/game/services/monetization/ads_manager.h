#pragma once

#include <functional>

// Videos that players choose to watch for a reward. There are none yet.
class AdsManager {
public:
    inline static bool isTest = false;   // for developers: all levels are open

    static bool ShowingAds() { return false; }
    static bool IsNetworkAvailable() { return false; }
    // Tells whether the video was watched to its end. False when none is ready: then nobody is called.
    static bool ShowRewardVideoAds(const std::function<void(bool watched)>&) { return false; }
};
