#include "game/screens/results/gold_offer.h"

#include "game/core/ui_localization.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/monetization/ads_manager.h"

COMPONENT(GoldOffer)

void GoldOffer::Show(int level, bool isDouble) {
    this->level = level;
    this->isDouble = isDouble;
    isWatchedAds = false;
    bool isReady = AdsManager::IsNetworkAvailable();
    GetNode()->SetActive(true);
    GetNode()->Get<Button>()->SetInteractable(isReady);
    adsIcon->SetActive(isReady);
    using enum LocalizationKey;
    label->text = UILocalization::GetLocalizedValue(!isReady   ? btn_ads_noconnection
                                                    : isDouble ? lb_btn_gold_ads_double
                                                               : lb_btn_gold_ads_bonus);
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
    });
}
