#pragma once

// The icon of another game of ours that floats over menus and results. There is none to show yet.
class CrossAdsManager {
public:
    static void ShowFloatAds() {}
    static void HideFloatAds() {}
};
