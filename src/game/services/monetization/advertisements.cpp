/*
 * Chooses the ad settings, builds the network adapters from them and passes each request to an
 * adapter that has the ad. Connect loads the built-in settings and starts a coroutine that waits
 * for the remote ones. The first ApplySettings builds the adapters, and later ones change only the
 * settings. Until then the list of adapters is empty, so no ad is available.
 */
#include "game/services/monetization/advertisements.h"

#include "game/data/config/rows.h"
#include "platform/io/content.h"
#include "platform/io/preferences.h"

namespace {

constexpr const char* settingsKey = "APIInfo";
constexpr const char* removeAdsKey = "RemoveAds";
// The shorter limit counts once the fallback has answered, even with an empty string. An answer
// after 1 s is used at 4 s, one after 6 s on the next frame, and without one the wait ends at 10
// s.
constexpr float settingsTimeout = 4, fallbackTimeout = 10;   // s from the start
constexpr float bannerDelay = 1;                             // s

// A callback that ignores all calls but the first, however often it is copied.
template <class... Arguments>
std::function<void(Arguments...)> Once(std::function<void(Arguments...)> function) {
    return [shared = std::make_shared<decltype(function)>(std::move(function))](Arguments... arguments) {
        // All copies share this one function. It is emptied before the call, so a call from within
        // the function finds nothing to run.
        if (auto first = std::exchange(*shared, nullptr)) first(arguments...);
    };
}

// Gives nothing for an empty, malformed or advertiser-less answer, so that ApplySettings keeps
// what it has.
std::optional<AdSettings> ParseSettings(const std::string& json) {
    if (json.empty()) return {};
    try {
        AdSettings settings;
        if (ReadRecord(Json::Parse(json), settings, settingsKey) && !settings.advertiserSettings.empty())
            return settings;
    } catch (const DataError& error) {
        LogError(std::string(settingsKey) + ": " + error.what());
    }
    return {};
}

}   // namespace

std::vector<PlatformSettings> AdSettings::GetPlatformSettings(SupportedAdvertisers network) const {
    const auto* entry = FindRow(advertiserSettings, &AdvertiserSettings::advertiser, static_cast<int>(network));
    return entry ? entry->platformSettings : std::vector<PlatformSettings>{};
}

// Set-up

void Advertisements::Connect(AdServices newServices) {
    // Ends the wait of an earlier Connect, which would otherwise run beside the new one.
    StopCoroutines();
    services = std::move(newServices);
    advertisers.clear();
    isInit = false;
    adSettingsCurrent = {};
    // Must precede the coroutine: after an empty answer, ApplySettings builds the networks from
    // these settings.
    LoadContent("Data/ads", adSettingsCurrent);
    StartCoroutine(ChooseSettings());
}

Coroutine Advertisements::ChooseSettings() {
    // A late answer still changes the interval, but no longer the networks.
    services.fetchSettings(settingsKey, [self = Ref(this)](const std::string& json) {
        // Even an empty answer from this source ends the wait, with the built-in settings in
        // force.
        if (self) self->ApplySettings(json);
    });
    // Shared with the callback, because the answer may come when this coroutine has ended and its
    // locals are gone.
    auto fallback = std::make_shared<std::optional<std::string>>();
    services.fetchFallbackSettings(settingsKey, [fallback](const std::string& json) { *fallback = json; });

    double start = Time::RealNow();
    while (!isInit) {
        if (Time::RealNow() - start >= (*fallback ? settingsTimeout : fallbackTimeout))
            ApplySettings(fallback->value_or(""));
        else co_await NextFrame();
    }
    // The networks exist from here on, since the loop ends only when isInit is set.
    if (!services.bannerStart) co_return;
    co_await RealSeconds(bannerDelay);
    ShowBanner(BannerPosition::Bot, BannerType::SmartBanner, SupportedAdvertisers::PrimaryNetwork);
}

void Advertisements::ApplySettings(const std::string& json) {
    if (std::optional<AdSettings> remote = ParseSettings(json)) adSettingsCurrent = std::move(*remote);
    if (!std::exchange(isInit, true)) InitializeNetworks();
}

void Advertisements::InitializeNetworks() {
    for (const AdvertiserSettings& entry : adSettingsCurrent.advertiserSettings) {
        // A number that names no enumerator passes through here; the entry is skipped if
        // createNetwork returns null for it.
        SupportedAdvertisers type{entry.advertiser};
        std::unique_ptr<ICustomAds> network = entry.useSDK ? services.createNetwork(type) : nullptr;
        if (!network) continue;
        network->InitializeAds(adSettingsCurrent.GetPlatformSettings(type));
        advertisers.push_back({type, std::move(network)});
    }
}

// Asks the networks anew on each call, in the order of the settings. The result points into
// `advertisers`, so it must not be kept across a Connect.
const Advertisements::Advertiser* Advertisements::UseOrder(SupportedAdTypes kind) const {
    auto found = std::ranges::find_if(advertisers, [kind](const Advertiser& advertiser) {
        switch (kind) {
            case SupportedAdTypes::Rewarded: return advertiser.network->IsRewardVideoAvailable();
            case SupportedAdTypes::Interstitial: return advertiser.network->IsInterstitialAvailable();
            case SupportedAdTypes::Banner:
                return advertiser.network->IsBannerAvailable() && !advertiser.wasAskedForBanner;
            default: return false;
        }
    });
    return found == advertisers.end() ? nullptr : &*found;
}

// Full-screen ads

bool Advertisements::IsShowing() const {
    return std::ranges::any_of(advertisers,
                               [](const Advertiser& advertiser) { return advertiser.network->IsShowing(); });
}

bool Advertisements::ShowRewardedVideo(std::function<void(bool)> done) {
    const Advertiser* advertiser = UseOrder(SupportedAdTypes::Rewarded);
    if (!advertiser || IsShowing()) return false;
    advertiser->network->ShowRewardVideo(Once(std::move(done)));
    return true;
}

void Advertisements::ShowInterstitial(std::function<void()> closed) {
    double now = Time::RealNow();
    // The first attempt is due at once. With an interval of 30 s and an attempt at 100 s, the next
    // is due from 130 s.
    bool isDue = !lastInterstitialTime || now - *lastInterstitialTime >= adSettingsCurrent.lastTimeShowInterstitial;
    if (isInit && isDue && CanShowAds()) {
        lastInterstitialTime = now;
        // The return keeps `closed`, which has been moved away, from being called again below.
        if (const Advertiser* advertiser = UseOrder(SupportedAdTypes::Interstitial))
            return advertiser->network->ShowInterstitial(Once(std::move(closed)));
    }
    if (closed) closed();
}

// Banners

void Advertisements::ShowBanner(BannerPosition position, BannerType type, SupportedAdvertisers preferred) {
    if (!CanShowAds()) return;
    hideBanners = false;
    // Makes every network eligible again, whatever the last request tried.
    for (const Advertiser& advertiser : advertisers) advertiser.wasAskedForBanner = false;
    const Advertiser* first = FindRow(advertisers, &Advertiser::type, preferred);
    LoadBanner(first && first->network->IsBannerAvailable() ? first : UseOrder(SupportedAdTypes::Banner), position,
               type);
}

// Asks one network and moves on to the next from its answer. With networks A, B and C and B
// preferred, the order is B, A, C if all have a banner but fail to show it. Each is marked before
// it is asked, so none is asked twice and the chain ends with null.
void Advertisements::LoadBanner(const Advertiser* advertiser, BannerPosition position, BannerType type) {
    isBannerOnScreen = false;
    if (!advertiser) return LogDebug("No Banners Available");
    advertiser->wasAskedForBanner = true;
    advertiser->network->ShowBanner(position, type, [self = Ref(this), position, type](bool isShown) {
        if (!self) return;
        if (self->hideBanners) self->HideBanner();   // it was hidden while it loaded
        else if (isShown) self->isBannerOnScreen = true;
        else self->LoadBanner(self->UseOrder(SupportedAdTypes::Banner), position, type);
    });
}

// Goes to all networks, because which of them has the banner isn't recorded. The flag stays set
// until the next ShowBanner, so a banner that finishes loading meanwhile is hidden too.
void Advertisements::HideBanner() {
    hideBanners = true;
    isBannerOnScreen = false;
    for (const Advertiser& advertiser : advertisers) advertiser.network->HideBanner();
}

void Advertisements::RemoveAds() {
    Preferences::Set(removeAdsKey, 1);
    Preferences::SaveSoon();
    HideBanner();
}

// A missing key counts as 0, so ads are allowed until RemoveAds stores 1.
bool Advertisements::CanShowAds() { return Preferences::Get(removeAdsKey, 0) == 0; }

COMPONENT(Advertisements)
