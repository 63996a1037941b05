#pragma once

#include <functional>

// What screens use to offer a reward for a video.
class AdsManager {
public:
    static bool ShowingAds();
    // Whether a video can be offered. That is up to the ad networks: the built-in one needs no connection.
    static bool IsNetworkAvailable();
    // The callback receives whether the video was watched to the end. If no video is ready, tells the player so and
    // returns false without calling back.
    static bool ShowRewardVideoAds(std::function<void(bool watched)> done);
};
