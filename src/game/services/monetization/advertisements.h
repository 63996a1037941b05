#pragma once

#include <memory>

#include "game/core/singleton.h"
#include "game/services/monetization/ad_network.h"

// What the ad layer needs from outside. Tests replace it with fakes.
struct AdServices {
    // Fetches a remote setting. It may answer late or never; an absent key gives an empty string.
    using Fetch = std::function<void(const std::string& key, std::function<void(const std::string& value)> answer)>;

    // Returns null for a network that can't show ads, which is then skipped.
    std::function<std::unique_ptr<ICustomAds>(SupportedAdvertisers)> createNetwork;
    Fetch fetchSettings;
    Fetch fetchFallbackSettings;   // used if the first source times out
    bool bannerStart = false;      // show a banner from the start

    // The game's own trailer as the only ad, with the settings that the online service publishes.
    static AdServices Default();
};

// Shows each ad from the first network that has one ready. Remote settings choose the networks, their order and the
// time between interstitials; Data/ads.json applies without them.
class Advertisements : public TSingleton<Advertisements> {
public:
    void Connect(AdServices services);

    bool IsShowing() const;

    bool IsRewardVideoAvailable() const { return UseOrder(SupportedAdTypes::Rewarded); }
    // Calls back at most once. Returns false, and never calls back, if no video is ready or one is still playing.
    bool ShowRewardedVideo(std::function<void(bool watched)> done);

    bool IsInterstitialAvailable() const { return UseOrder(SupportedAdTypes::Interstitial); }
    // Calls `closed` once the ad is closed, or at once if none is shown.
    void ShowInterstitial(std::function<void()> closed);

    bool IsBannerAvailable() const { return UseOrder(SupportedAdTypes::Banner); }
    // Tries that network first, then the others in order.
    void ShowBanner(BannerPosition position, BannerType type, SupportedAdvertisers preferred);
    void HideBanner();
    bool IsBannerOnScreen() const { return isBannerOnScreen; }

    // Switches interstitials and banners off for good; rewarded videos stay.
    void RemoveAds();
    static bool CanShowAds();

private:
    struct Advertiser {
        SupportedAdvertisers type;
        std::unique_ptr<ICustomAds> network;
        mutable bool wasAskedForBanner = false;
    };

    Coroutine ChooseSettings();
    void ApplySettings(const std::string& json);
    void InitializeNetworks();
    const Advertiser* UseOrder(SupportedAdTypes kind) const;
    void LoadBanner(const Advertiser* advertiser, BannerPosition position, BannerType type);

    AdServices services;
    AdSettings adSettingsCurrent;
    std::vector<Advertiser> advertisers;
    bool isInit = false;
    std::optional<double> lastInterstitialTime;   // real time
    bool hideBanners = false, isBannerOnScreen = false;
    PROPERTIES(TSingleton)
};
