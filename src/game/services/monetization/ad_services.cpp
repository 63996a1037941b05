#include "game/services/monetization/advertisements.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/remote_settings.h"
#include "game/services/upcalls.h"

namespace {

// Stands in for an ad network: its only ad is the game's own trailer, as a rewarded video.
class TrailerAds : public ICustomAds {
public:
    bool IsShowing() const override { return screen != nullptr; }
    bool IsRewardVideoAvailable() const override { return true; }
    void ShowRewardVideo(std::function<void(bool)> done) override { screen = upcall::showTrailerAd(std::move(done)); }

private:
    Ref<Node> screen;
};

std::unique_ptr<ICustomAds> CreateNetwork(SupportedAdvertisers type) {
    bool hasAds = type == SupportedAdvertisers::PrimaryNetwork || type == SupportedAdvertisers::EngineNetwork;
    return hasAds ? std::make_unique<TrailerAds>() : nullptr;
}

void FetchSetting(const std::string& key, const std::function<void(const std::string&)>& answer) {
    if (!MyPlayFabManager::HasInstance()) return answer("");   // this run hasn't gone online
    RemoteSettings::Fetch([key, answer](const std::optional<RemoteSettings::Values>& values) {
        answer(values && values->contains(key) ? values->at(key) : "");
    });
}

}   // namespace

AdServices AdServices::Default() { return {CreateNetwork, FetchSetting, FetchSetting}; }
