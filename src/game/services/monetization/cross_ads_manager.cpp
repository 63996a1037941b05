/*
 * Turns a configuration of promoted games into a floating icon, single interstitials and an
 * endless sequence of them. Preload has to succeed first, as Prepare then fills the rotation and
 * picks the first game. ShowInterAd checks the picked game against its caps and its loader; a
 * show, an unplayable video or repeated failure moves on to the next game. The sequence reads the
 * same list, but shares neither loaders nor caps with ShowInterAd.
 */
#include "game/services/monetization/cross_ads_manager.h"

#include "game/data/static.h"
#include "game/services/monetization/house_ads/downloaders.h"
#include "game/services/upcalls.h"
#include "platform/base/random.h"
#include "platform/graphics/camera.h"
#include "platform/io/preferences.h"
#include "platform/net/web.h"
#include "platform/os/device.h"

namespace {

constexpr int configLifetime = 72, pictureLifetime = 8640;   // hours
// Also the number of waits that the sequence grants one game, so it gives up after 2 x 10 s.
constexpr int failuresBeforeReload = 2;
constexpr float sequenceInterval = 10;   // s

constexpr Vec2 iconPosition{110, 110}, tallIconPosition{110, 120}, iconSize{120, 120};   // canvas units
constexpr float iconTilt = 10;                                                           // degrees

}   // namespace

void CrossAdsManager::OnCreate() {
    TSingleton::OnCreate();
    TextureDownloader::Instance().Init(pictureLifetime, false);
}

// The configuration

void CrossAdsManager::Preload(const std::string& url, OnConfig callback) {
    // The flag is set before the coroutine starts, so a second call can't start another load.
    if (!std::exchange(isPreloadExcuted, true)) StartCoroutine(PreloadConfigAndTexture(url, std::move(callback)));
    else if (config && callback) callback(*config);
}

Coroutine CrossAdsManager::PreloadConfigAndTexture(std::string url, OnConfig callback) {
    std::optional<CrossAdsConfig> loaded;
    if (!url.empty()) co_await LoadConfig(url, &loaded);
    if (!loaded) loaded = CrossAdsConfig::Shipped();
    if (loaded->adsList) {
        // Set only with a list of games, and before Prepare, which dereferences both.
        config = loaded;
        Prepare();
    } else {
        isPreloadExcuted = false;   // the next Preload tries again
    }
    if (callback) callback(*loaded);
}

// Leaves `result` empty on failure: an outdated cached copy is not used.
Coroutine CrossAdsManager::LoadConfig(std::string url, std::optional<CrossAdsConfig>* result) {
    const TxtDownloader file("Config", configLifetime);
    const bool isDue = file.IsNeedReload();
    // Parsed even when outdated, because its clearCachedVersion is compared with the downloaded
    // one below.
    const auto cached = file.IsFileExit() ? CrossAdsConfig::Parse(file.ReadFromSDCard()) : std::nullopt;
    if (cached && !isDue) {
        *result = cached;
        co_return;
    }
    if (!Web::HasNetwork()) co_return;
    WebRequest request = Web::Get(url, Web::defaultTimeout, maxAdFileSize);
    co_await request;
    if (!request.Response().succeeded) co_return LogDebug(url + ": " + request.Response().text);
    const auto& downloaded = *result = CrossAdsConfig::Parse(request.Response().text);
    // A file without a list of games is handed to the caller but not cached, so it doesn't replace
    // the copy on disk.
    if (!downloaded || !downloaded->adsList) co_return;
    // A cached 2 and a downloaded 3 purge the pictures, equal numbers keep them. Without a usable
    // cached copy there is nothing to compare.
    if (cached && cached->clearCachedVersion < downloaded->clearCachedVersion)
        TextureDownloader::Instance().Init(pictureLifetime, true);
    file.WriteSDCard(WriteRecord(*downloaded).Write());   // last, so that an interrupted purge is repeated
}

void CrossAdsManager::Prepare() {
    mInterAdShowHandler = InterAdShowHandler(*config);
    Preferences::Set("countryIpUrl", config->countryIpUrl);

    std::vector<AdsItem> games = *config->adsList;
    // Comes first, so that no picture is fetched and no turn spent on an installed game.
    std::erase_if(games, [](const AdsItem& game) { return IsAppInstalled(game.packageName); });
    TextureDownloader& pictures = TextureDownloader::Instance();
    for (const AdsItem& game : games) {
        pictures.GetCachedOrLoadTexture(game.floatAdsImageUrl);
        if (!game.HasVideo()) pictures.GetCachedOrLoadTexture(game.banerAdsImageUrl);
        pictures.GetCachedOrLoadTexture(game.adsIconUrl);
    }
    candidates = AdRotation(games, config->changeAdsDuration);
    nextInterAds = candidates.Next();

    // The icon gets a rotation of its own, without the games that lack its picture, so its turns
    // don't advance `candidates`.
    std::erase_if(games, [](const AdsItem& game) { return game.floatAdsImageUrl.empty(); });
    upcall::initFloatAd(AdRotation(games, config->changeAdsDuration));
}

// The floating icon

void CrossAdsManager::ShowFloatAds() {
    if (Static::flags.show_cross_ads != 1) return;
    const Vec2 screen = Camera::CanvasSize();
    // A canvas of 1080 x 2160 already counts as tall.
    ShowFloatAds(screen.y >= 2 * screen.x ? tallIconPosition : iconPosition, iconSize,
                 Random::cosmetic.Chance(0.5f) ? -iconTilt : iconTilt);
}

void CrossAdsManager::ShowFloatAds(Vec2 position, Vec2 size, float rotation) {
    upcall::showFloatAd(position, size, rotation);
}

void CrossAdsManager::HideFloatAds() { upcall::hideFloatAd(); }

// Interstitials

bool CrossAdsManager::ShowInterAd(std::function<void()> onClosed) {
    // The order matters: nextInterAds is only picked after Prepare has run, so `config` is set
    // once the first test passes.
    if (!IsShouldShowInterHouseAd() || !config->enableHourseVideoAd) return false;
    // A copy, because LoadNextInterAd replaces nextInterAds while the callbacks still need this
    // game.
    const AdsItem game = *nextInterAds;
    BaseAdLoader& loader = LoaderOf(game);
    if (!loader.IsReady()) {
        if (loader.EgnoreThisVideo()) {
            LoadNextInterAd(false);
        } else if (++tryShowInterAdFaildCount == failuresBeforeReload) {
            tryShowInterAdFaildCount = 0;
            // Forced, because with a single game in the rotation the next one is the same, and
            // Load would otherwise do nothing.
            LoadNextInterAd(true);
        }
        return false;
    }
    HideFloatAds();
    auto markShown = [this, game] {
        mInterAdShowHandler.MarkShowSuccess(game);
        LoadNextInterAd(false);
    };
    if (game.HasVideo()) {   // a video counts when it is closed
        loader.ShowAd([markShown, onClosed = std::move(onClosed)] {
            markShown();
            if (onClosed) onClosed();
        });
    } else {
        loader.ShowAd(std::move(onClosed));
        // Must follow ShowAd: it may load the next game into the same loader, which has to have
        // given up this one first.
        markShown();
    }
    return true;
}

bool CrossAdsManager::IsShouldShowInterHouseAd() {
    if (!nextInterAds) return false;
    // A game that is in turn but may not be shown stays picked, and is asked about again on the
    // next call.
    if (!mInterAdShowHandler.IsOutOfTurn(*nextInterAds)) return mInterAdShowHandler.IsShouldShowAd(*nextInterAds);
    LoadNextInterAd(false);   // or the loader would still show the game that is out of turn
    return false;
}

// Moves the rotation on even if the current game was never shown. Leaves nextInterAds empty if no
// game has a positive percentage.
void CrossAdsManager::LoadNextInterAd(bool forceReload) {
    nextInterAds = candidates.Next();
    if (nextInterAds) LoaderOf(*nextInterAds).Load(*nextInterAds, forceReload);
}

BaseAdLoader& CrossAdsManager::LoaderOf(const AdsItem& game) {
    if (game.HasVideo()) return mVideoAdLoader;
    return mInterstitialAdLoader;
}

void CrossAdsManager::ShowAdList() {
    sequence.Stop();
    sequence = StartCoroutine(ShowSequenceInterAd());
}

// Has loaders of its own, so that it never replaces what ShowInterAd is about to show.
Coroutine CrossAdsManager::ShowSequenceInterAd() {
    co_await Until{[this] { return !candidates.Games().empty(); }};
    InterstitialAdLoader imageLoader;
    VideoAdLoader videoLoader;
    // The wait above keeps the modulo from dividing by zero. Three games run 0, 1, 2, 0 and so on.
    for (size_t index = 0;; index = (index + 1) % candidates.Games().size()) {
        const AdsItem game = candidates.Games()[index];
        BaseAdLoader& loader = game.HasVideo() ? static_cast<BaseAdLoader&>(videoLoader) : imageLoader;
        // Forced, so that a game whose earlier load came to nothing is fetched again on its next
        // turn.
        loader.Load(game, true);
        for (int attempt = 0; attempt < failuresBeforeReload; ++attempt) {
            co_await Seconds(sequenceInterval);
            // Checked only after a wait, so even a picture that is already cached is shown 10 s
            // after its turn began. This spaces the popups.
            if (loader.IsReady() || loader.EgnoreThisVideo()) break;
        }
        if (loader.IsReady()) loader.ShowAd({});
    }
}

COMPONENT(CrossAdsManager)
