#pragma once

// Advertisements of all kinds.
class AdsManager {
public:
    inline static bool isTest = false;   // for developers: all levels are open

    static bool ShowingAds() { return false; }
    static bool IsNetworkAvailable() { return false; }
};
