#pragma once

#include "game/services/monetization/house_ads/cross_ads_config.h"

// How often one game's interstitial has been shown, and may be.
class HouseAdShowConfig {
public:
    HouseAdShowConfig(const std::string& packageName, const CrossAdsConfig& config);

    bool IsOutOfTurn() const;      // one of the caps is reached
    bool IsShouldShowAd() const;   // within the caps, and passes the chance test
    void MarkShowSuccess();

private:
    std::string countKey;   // the preference that holds currentShowTimeInGame
    int maxShowTimeInOneSession, maxShowTimeInGame;
    int currentShowTimeInOneSession = 0, currentShowTimeInGame;
    float showPercentage;
};

// The show counts of all games in a configuration, by package. An unknown game is never shown.
class InterAdShowHandler {
public:
    InterAdShowHandler() = default;
    explicit InterAdShowHandler(const CrossAdsConfig& config);   // needs its adsList

    bool IsOutOfTurn(const AdsItem& game) const;
    bool IsShouldShowAd(const AdsItem& game) const;
    void MarkShowSuccess(const AdsItem& game);

private:
    std::map<std::string, HouseAdShowConfig> mHouseAdShowConfigs;
};
