#include "game/screens/results/gold_offer.h"

#include "game/core/ui_localization.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/monetization/ads_manager.h"
#include "game/ui/video_button.h"

COMPONENT(GoldOffer)

void GoldOffer::Show(int level, bool isDouble) {
    this->level = level;
    this->isDouble = isDouble;
    isWatchedAds = false;
    GetNode()->SetActive(true);
    Button& button = *GetNode()->Get<Button>();
    bool isReady = LabelVideoButton(button, isDouble ? "lb_btn_gold_ads_double" : "lb_btn_gold_ads_bonus");
    button.SetInteractable(isReady);
    if (isReady) AnalyticsManager::ShowAdsBonus(level);
}

void GoldOffer::DoubleGold_OnClick() {
    if (isWatchedAds) return;
    AnalyticsManager::ShowAdsBonusClick(level);
    if (!isDouble) AnalyticsManager::ShowAdsBonusClick(level);   // the 50% offer logs its click twice
    isWatchedAds = AdsManager::ShowRewardVideoAds([self = Ref(this)](bool watched) {
        if (!self) return;
        self->isWatchedAds = watched;
        if (!watched) return;
        AnalyticsManager::ShowAdsBonusClickComplete();
        self->rewards->BonusGold(self->isDouble);
        self->GetNode()->SetActive(false);
        if (self->onTaken) self->onTaken();
    });
}
