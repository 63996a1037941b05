#pragma once

#include <functional>

// Rewarded video ads. Not implemented yet.
class AdsManager {
public:
    static bool ShowingAds() { return false; }
    static bool IsNetworkAvailable() { return false; }
    // The callback receives whether the video was watched to the end. Returns false, without calling back, if no video
    // is ready.
    static bool ShowRewardVideoAds(const std::function<void(bool watched)>&) { return false; }
};
