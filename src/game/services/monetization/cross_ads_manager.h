#pragma once

// Cross-promotion icon that floats over menus and results. Not implemented yet.
class CrossAdsManager {
public:
    static void ShowFloatAds() {}
    static void HideFloatAds() {}
};
