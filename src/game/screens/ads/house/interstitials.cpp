/*
 * Fills and shows the two full-screen ads for our own games, one with a still banner and one with
 * a looping trailer. Callers come in through the upcalls showImageAd and showVideoAd, which close
 * an ad of either kind that is still open before they fill and show the new one. Both kinds share
 * SetGame for the icon and texts, and OnClickAd for the button. The trailer loop starts when the
 * popup is shown and runs as a coroutine until Hide stops it.
 */
#include "game/screens/ads/house/interstitials.h"

#include "game/core/app_settings.h"
#include "game/services/device/api_utils.h"
#include "game/services/upcalls.h"
#include "game/ui/screen_preview.h"

void HouseAdPopup::SetGame(const AdsItem& game, const AdPicture& iconPicture) {
    config = game;
    iconPicture.ShowOn(*icon);
    title->text = game.adsTitle;
    desc->text = game.adsDescription;
    rate->text = game.adsRate;
    // The parent is switched, not the text alone, so that whatever else sits under it disappears
    // too when a game has no rate.
    rate->GetNode()->Parent()->SetActive(!game.adsRate.empty());
    sampleLabel->SetActive(IsSamplePackage(game.packageName));
}

void HouseAdPopup::OnClickAd() {
    APIUtils::OpenPromotion(config.packageName, config.adsUrl);
    Hide();
}

void InterstitialAds::ShowInterstitalAds(const AdsItem& game, const AdPicture& bannerPicture,
                                         const AdPicture& iconPicture, std::function<void()> onClosed) {
    SetGame(game, iconPicture);
    bannerPicture.ShowOn(*banner);
    Show({.onHidden = std::move(onClosed)});
}

COMPONENT(InterstitialAds)

void VideoAds::ShowVideoAds(const AdsItem& game, const std::string& video, const AdPicture& iconPicture,
                            std::function<void()> onClosed) {
    SetGame(game, iconPicture);
    videoUrl = video;
    auto startPlaying = [this] {
        // A second loop would create another trailer and overwrite mainVideoPlayer, leaving the
        // first one without anyone to pause or destroy it.
        if (!playing.IsRunning()) playing = StartCoroutine(Play());
    };
    Show({.onShown = startPlaying, .onHidden = std::move(onClosed)});
}

// Has no end of its own: each pass creates a fresh trailer from videoUrl and waits until it has
// ended. Only stopping `playing` breaks the loop.
Coroutine VideoAds::Play() {
    for (;;) {
        mainVideoPlayer = Instantiate(videoUrl, screen)->Get<Trailer>();
        co_await Until{[this] { return mainVideoPlayer->HasEnded(); }};
        Node* ended = mainVideoPlayer->GetNode();
        ended->SetActive(false);   // resumes the game's sounds now, before the next trailer pauses them
        ended->Destroy();
        // Play_Pause takes the current state from this sign, and the next trailer starts unpaused,
        // so the sign has to be off by then.
        pauseSign->SetActive(false);
    }
}

void VideoAds::SetPaused(bool isPaused) {
    // There is nothing to pause before Play has created the first trailer.
    if (!mainVideoPlayer) return;
    mainVideoPlayer->SetPaused(isPaused);
    pauseSign->SetActive(isPaused);
}

void VideoAds::OnPause(bool isInBackground) {
    // Coming back to the foreground doesn't resume the trailer; that takes a tap.
    if (isInBackground) SetPaused(true);
}

void VideoAds::Hide() {
    // The loop stops first, so that it can't create another trailer while the popup closes.
    // Switching off the screen then disables the current trailer, which gives the game its sounds
    // back.
    playing.Stop();
    screen->SetActive(false);
    SingletonPopup::Hide();
}

COMPONENT(VideoAds)

// Also closes one of the same kind, so that both callers get their callbacks.
static void HideInterstitials() {
    for (HouseAdPopup* popup : Scene::FindAll<HouseAdPopup>()) popup->Hide();
}

BIND_UPCALL(showImageAd,
            [](const AdsItem& game, const AdPicture& banner, const AdPicture& icon, std::function<void()> onClosed) {
                HideInterstitials();
                InterstitialAds::Instance()->ShowInterstitalAds(game, banner, icon, std::move(onClosed));
            })
BIND_UPCALL(showVideoAd,
            [](const AdsItem& game, const std::string& video, const AdPicture& icon, std::function<void()> onClosed) {
                HideInterstitials();
                VideoAds::Instance()->ShowVideoAds(game, video, icon, std::move(onClosed));
            })

static const Node* PreviewImageAd() {
    const AdsItem game = CrossAdsConfig::Shipped().adsList->front();
    upcall::showImageAd(game, {nullptr, game.banerAdsImageUrl}, {nullptr, game.adsIconUrl}, nullptr);
    return InterstitialAds::Instance()->GetNode();
}

static const Node* PreviewVideoAd() {
    // A copy of the list, so that the reference to one of its games below stays valid until the
    // end of the function.
    const std::vector<AdsItem> games = *CrossAdsConfig::Shipped().adsList;
    // Relies on the shipped list having at least one game with a video.
    const AdsItem& game = *std::ranges::find_if(games, &AdsItem::HasVideo);
    upcall::showVideoAd(game, "UI/Ads/Trailer", {nullptr, game.adsIconUrl}, nullptr);
    return VideoAds::Instance()->GetNode();
}

SCREEN_PREVIEW(.name = "house_ad_image", .open = PreviewImageAd)
SCREEN_PREVIEW(.name = "house_ad_video", .open = PreviewVideoAd, .settleTime = 1.2f)
