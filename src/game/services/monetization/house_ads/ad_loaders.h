#pragma once

#include "game/services/monetization/house_ads/cross_ads_config.h"

// Fetches what one game's interstitial needs, ahead of its show: idle, loading, ready, and idle again once shown.
class BaseAdLoader {
public:
    virtual ~BaseAdLoader() = default;

    // Does nothing while the same game is loading or waiting to be shown, unless forced.
    void Load(const AdsItem& game, bool forceReload);
    bool IsReady() const;
    // Whether the game's video can't be played, so that waiting for it is useless.
    virtual bool EgnoreThisVideo() const { return false; }
    // `onClosed` may be empty. It runs when the popup has closed, or at once if the loader isn't ready.
    void ShowAd(std::function<void()> onClosed);

private:
    // The banner or the video. The icon is common to both kinds.
    virtual void LoadContent(const AdsItem& game) = 0;
    virtual bool HasContent(const AdsItem& game) const = 0;
    virtual void Open(const AdsItem& game, std::function<void()> onClosed) const = 0;

    std::optional<AdsItem> mConfig;   // empty while idle
};

class InterstitialAdLoader : public BaseAdLoader {
    void LoadContent(const AdsItem& game) override;
    bool HasContent(const AdsItem& game) const override;
    void Open(const AdsItem& game, std::function<void()> onClosed) const override;
};

class VideoAdLoader : public BaseAdLoader {
public:
    bool EgnoreThisVideo() const override { return videoUrl && videoUrl->empty(); }

private:
    void LoadContent(const AdsItem& game) override;
    bool HasContent(const AdsItem&) const override { return !EgnoreThisVideo(); }
    void Open(const AdsItem& game, std::function<void()> onClosed) const override;

    std::optional<std::string> videoUrl;   // as resolved by the last load
};
