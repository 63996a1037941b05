#pragma once

#include "game/core/singleton.h"
#include "game/services/monetization/house_ads/ad_loaders.h"
#include "game/services/monetization/house_ads/inter_ad_show_handler.h"

// House ads for our other games: loads their configuration, and decides which game is promoted when.
class CrossAdsManager : public TSingleton<CrossAdsManager> {
public:
    // Loads the configuration from the cache, from `url` or from the shipped file, and fetches its pictures. A later
    // call only gets the result, or no answer while the first is loading. An empty `url` means the shipped file.
    using OnConfig = std::function<void(const CrossAdsConfig&)>;
    void Preload(const std::string& url, OnConfig callback);
    const std::optional<CrossAdsConfig>& Config() const { return config; }

    // The floating icon. The first form needs the switch "show_cross_ads"; both obey the icon's cool-down.
    static void ShowFloatAds();
    static void ShowFloatAds(Vec2 position, Vec2 size, float rotation);
    static void HideFloatAds();

    // Shows the next game's interstitial if it is loaded and within its caps. Otherwise returns false and never calls
    // `onClosed`. Nothing is loaded until two calls have failed. The popup outlives scenes, so `onClosed` may run in
    // another one.
    bool ShowInterAd(std::function<void()> onClosed);

    // Sequence mode: shows every game's interstitial in turn, without caps, until it is stopped.
    void ShowAdList();
    void HideAdList() { sequence.Stop(); }

    void OnCreate() override;

private:
    Coroutine PreloadConfigAndTexture(std::string url, OnConfig callback);
    Coroutine LoadConfig(std::string url, std::optional<CrossAdsConfig>* result);
    void Prepare();

    BaseAdLoader& LoaderOf(const AdsItem& game);
    bool IsShouldShowInterHouseAd();
    void LoadNextInterAd(bool forceReload);
    Coroutine ShowSequenceInterAd();

    std::optional<CrossAdsConfig> config;
    bool isPreloadExcuted = false;

    AdRotation candidates;   // the games that aren't installed
    InterAdShowHandler mInterAdShowHandler;
    InterstitialAdLoader mInterstitialAdLoader;
    VideoAdLoader mVideoAdLoader;
    std::optional<AdsItem> nextInterAds;
    int tryShowInterAdFaildCount = 0;
    CoroutineHandle sequence;
    PROPERTIES(TSingleton)
};
