/*
 * Guards the way from a reward button to the ad networks. A request goes through only while no
 * full-screen ad is open and a network reports a video. Without an Advertisements instance both
 * queries answer false, so the request ends in the toast.
 */
#include "game/services/monetization/ads_manager.h"

#include "game/data/upcalls.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/monetization/advertisements.h"
#include "game/services/monetization/cross_ads_manager.h"
#include "game/services/upcalls.h"

bool AdsManager::ShowingAds() { return Advertisements::HasInstance() && Advertisements::Instance().IsShowing(); }

bool AdsManager::IsNetworkAvailable() {
    return Advertisements::HasInstance() && Advertisements::Instance().IsRewardVideoAvailable();
}

bool AdsManager::ShowRewardVideoAds(std::function<void(bool)> done) {
    if (ShowingAds()) return false;   // a double tap
    // Comes before the availability check, so the floating icon is hidden even if only the toast
    // follows.
    CrossAdsManager::HideFloatAds();
    if (!IsNetworkAvailable()) {
        AnalyticsManager::FakeAdClick();
        upcall::showToast("txt_no_video", 2.5f);
        return false;
    }
    AnalyticsManager::AdRewardClick();
    return Advertisements::Instance().ShowRewardedVideo(std::move(done));
}

BIND_UPCALL(isShowingAd, AdsManager::ShowingAds)
BIND_UPCALL(isAdNetworkAvailable, AdsManager::IsNetworkAvailable)
