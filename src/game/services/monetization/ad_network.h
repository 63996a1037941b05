#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/io/record.h"

// The remote settings store these enums by number.
enum class SupportedAdTypes { None, Banner, Interstitial, Rewarded };
enum class BannerType { Banner, SmartBanner, Adaptive };
enum class BannerPosition { Bot, Top };
enum class SupportedPlatforms { Android, iOS };
enum class SupportedAdvertisers {
    PrimaryNetwork,
    EngineNetwork,
    StubNetworkA,
    UnimplementedNetworkA,
    StubNetworkB,
    UnimplementedNetworkB,
    UnimplementedNetworkC,
};

// A network's application id and ad units on one platform.
struct PlatformSettings {
    SupportedPlatforms platform = SupportedPlatforms::Android;
    bool enabled = false;
    std::string appId, idBanner, idInterstitial, idRewarded;
    RECORD(platform, enabled, appId, idBanner, idInterstitial, idRewarded)
};

struct AdvertiserSettings {
    int advertiser = 0;   // a SupportedAdvertisers; a number, so that settings may name networks of later versions
    bool useSDK = false;
    std::vector<PlatformSettings> platformSettings;
    RECORD(advertiser, useSDK, platformSettings)
};

struct AdSettings {
    // Those of the network's first entry; none if it has no entry.
    std::vector<PlatformSettings> GetPlatformSettings(SupportedAdvertisers network) const;

    float lastTimeShowInterstitial = 0;                   // s, the minimum time between two interstitials
    std::vector<AdvertiserSettings> advertiserSettings;   // in order of preference
    RECORD(lastTimeShowInterstitial, advertiserSettings)
};

// Adapter for one ad network. It calls back on the game thread, and overrides only the kinds of ad that it has.
class ICustomAds {
public:
    virtual ~ICustomAds() = default;

    virtual void InitializeAds(const std::vector<PlatformSettings>&) {}
    virtual bool IsShowing() const { return false; }   // a full-screen ad

    virtual bool IsRewardVideoAvailable() const { return false; }
    virtual void ShowRewardVideo(std::function<void(bool watched)> /*done*/) {}

    virtual bool IsInterstitialAvailable() const { return false; }
    virtual void ShowInterstitial(std::function<void()> /*closed*/) {}

    virtual bool IsBannerAvailable() const { return false; }
    virtual void ShowBanner(BannerPosition, BannerType, std::function<void(bool isShown)> /*done*/) {}
    virtual void HideBanner() {}
};
