#pragma once

#include "game/screens/ads/house/base_popup.h"
#include "game/screens/ads/trailer.h"
#include "game/services/monetization/house_ads/ad_picture.h"
#include "game/services/monetization/house_ads/cross_ads_config.h"
#include "platform/graphics/text.h"

// A full-screen ad for one game, with its icon, texts and a button to get it.
class HouseAdPopup : public BasePopup {
public:
    void OnClickAd();

protected:
    void SetGame(const AdsItem& game, const AdPicture& iconPicture);

private:
    AdsItem config;

    Sprite* icon = nullptr;
    Text *title = nullptr, *desc = nullptr, *rate = nullptr;
    Node* sampleLabel = nullptr;
    METHODS(OnClickAd)
    PROPERTIES(BasePopup, icon, title, desc, rate, sampleLabel)
};

class InterstitialAds : public SingletonPopup<InterstitialAds, HouseAdPopup> {
public:
    void ShowInterstitalAds(const AdsItem& game, const AdPicture& bannerPicture, const AdPicture& iconPicture,
                            std::function<void()> onClosed);

private:
    Sprite* banner = nullptr;
    PROPERTIES(SingletonPopup, banner)
};

// Plays a trailer in a loop. A tap on it pauses and resumes.
class VideoAds : public SingletonPopup<VideoAds, HouseAdPopup> {
public:
    // `video` is the path of a Trailer's prefab.
    void ShowVideoAds(const AdsItem& game, const std::string& video, const AdPicture& iconPicture,
                      std::function<void()> onClosed);
    void Hide() override;

    void Play_Pause() { SetPaused(!pauseSign->IsActive()); }
    void OnPause(bool isInBackground) override;

private:
    Coroutine Play();
    void SetPaused(bool isPaused);

    std::string videoUrl;
    Ref<Trailer> mainVideoPlayer;
    CoroutineHandle playing;

    Node *screen = nullptr, *pauseSign = nullptr;
    METHODS(Play_Pause)
    PROPERTIES(SingletonPopup, screen, pauseSign)
};
