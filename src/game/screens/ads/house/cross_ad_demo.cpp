#include "game/core/app_settings.h"
#include "game/data/static.h"
#include "game/screens/home/ui_home_controller.h"
#include "game/services/monetization/cross_ads_manager.h"
#include "game/services/monetization/house_ads/cross_manager.h"
#include "game/ui/screen_preview.h"
#include "platform/ui/popup_transition.h"

namespace {
constexpr float firstShowDelay = 5, showInterval = 10;   // s
}   // namespace

// Starts the house ads in the menus if "show_cross_ads" is on, and keeps asking for the floating icon on the home screen.
class CrossAdDemo : public Component {
public:
    void OnCreate() override {
        if (Static::flags.show_cross_ads != 1) return;
        if (!CrossManager::Instance()) Instantiate("UI/Ads/House/CrossManager");
        CrossAdsManager::Instance().Preload(AppSettings::Instance().houseAdsConfig, [self = Ref(this)](const auto&) {
            if (self) self->CallRepeatedly("ShowFloatAds", firstShowDelay, showInterval);
        });
    }

    void OnDisable() override { CrossAdsManager::HideFloatAds(); }   // not every scene change uses the fader

private:
    void ShowFloatAds() {
        const bool isAtHome = dynamic_cast<UIHomeController*>(LayerManager::Instance()->Top()) != nullptr;
        if (isAtHome && !Scene::Find<PopupTransition>()) CrossAdsManager::ShowFloatAds();
    }

    METHODS(ShowFloatAds)
    PROPERTIES(Component)
};
COMPONENT(CrossAdDemo)

// Marks the node that starts the house ads.
class KelpCrossAds : public Component {
    PROPERTIES(Component)
};
COMPONENT(KelpCrossAds)

static const Node* PreviewHome() {
    CrossAdsManager::ShowFloatAds();
    return UIHomeController::Instance()->GetNode();
}

SCREEN_PREVIEW(
        .name = "home_house_ads", .prepare = [] { Static::flags.show_cross_ads = 1; }, .open = PreviewHome,
        .settleTime = 2.2f)
