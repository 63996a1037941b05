/*
 * Holds one game per loader from Load until its popup opens, while TextureDownloader keeps the
 * pictures. The base class handles the icon and the state, the derived classes the banner or the
 * video. Readiness is asked of the picture cache each time, so a finished download needs no
 * callback here.
 */
#include "game/services/monetization/house_ads/ad_loaders.h"

#include "game/core/brisk_debug.h"
#include "game/services/monetization/house_ads/downloaders.h"
#include "game/services/upcalls.h"

namespace {

// The game has no video codec, so the only video is its own trailer, a prefab. Returns an empty address for others.
std::string ResolveVideo(const std::string& id) { return id == "skyrovant-trailer" ? "UI/Ads/Trailer" : ""; }

// Call it only once IsReady has found the picture, since the result is dereferenced.
const AdPicture& Loaded(const std::string& url) { return *TextureDownloader::Instance().GetCachedTexture(url); }

}   // namespace

void BaseAdLoader::Load(const AdsItem& game, bool forceReload) {
    if (mConfig == game && !forceReload) return;
    mConfig = game;
    TextureDownloader::Instance().GetCachedOrLoadTexture(game.adsIconUrl);
    LoadContent(game);
}

bool BaseAdLoader::IsReady() const {
    return mConfig && TextureDownloader::Instance().IsTextureDownloaded(mConfig->adsIconUrl) && HasContent(*mConfig);
}

void BaseAdLoader::ShowAd(std::function<void()> onClosed) {
    // The game is taken out before the popup opens, so the loader is idle by then and can load the
    // next one.
    if (IsReady()) return Open(*std::exchange(mConfig, std::nullopt), std::move(onClosed));
    BriskDebug::Instance().LogMessage("Nên kiểm tra IsReady trước khi gọi hàm ShowAd()", false);
    if (onClosed) onClosed();
}

void InterstitialAdLoader::LoadContent(const AdsItem& game) {
    TextureDownloader::Instance().GetCachedOrLoadTexture(game.banerAdsImageUrl);
}

bool InterstitialAdLoader::HasContent(const AdsItem& game) const {
    return TextureDownloader::Instance().IsTextureDownloaded(game.banerAdsImageUrl);
}

void InterstitialAdLoader::Open(const AdsItem& game, std::function<void()> onClosed) const {
    upcall::showImageAd(game, Loaded(game.banerAdsImageUrl), Loaded(game.adsIconUrl), std::move(onClosed));
}

void VideoAdLoader::LoadContent(const AdsItem& game) {
    // An empty address marks a video that can't be played, which keeps IsReady false.
    videoUrl = ResolveVideo(game.youtubeVideoId);
    if (EgnoreThisVideo()) LogDebug("cannot play the video " + game.youtubeVideoId);
}

void VideoAdLoader::Open(const AdsItem& game, std::function<void()> onClosed) const {
    // The address is set by now: ShowAd gets here only with a game, and Load resolves the video of
    // each game it takes.
    upcall::showVideoAd(game, *videoUrl, Loaded(game.adsIconUrl), std::move(onClosed));
}
