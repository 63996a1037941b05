#include "game/screens/quests/item_quest.h"

#include "game/core/out_game_sound.h"
#include "game/core/ui_localization.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/screens/quests/quest_screen.h"
#include "game/screens/quests/quest_style.h"
#include "game/screens/shop/popup_daily_gift.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/monetization/ads_manager.h"
#include "game/session/shop/grant.h"
#include "game/ui/coin_effect_controller.h"
#include "game/ui/tooltips.h"
#include "game/ui/tut_focus_controller.h"

namespace {

constexpr float completedAlpha = 0.4f;

using Place = QuestCondition::Place;

// The feature that keeps the player from going there, if any.
std::optional<UNLOCK_PROGRESS> LockOf(Place place) {
    using enum UNLOCK_PROGRESS;
    for (auto [where, feature] : {std::pair{Place::Endless, UNLOCK_ENDLESS},
                                  {Place::Hangar, UNLOCK_UPGRADESHIP},
                                  {Place::LootBoxes, UNLOCK_GACHA}}) {
        if (where == place && !CheckLiveTime::IsUnlockProgression(feature)) return feature;
    }
    return {};
}

// `quest` is a copy from before the claim.
void ReportClaim(const IQuest& quest) {
    bool isDaily = !quest.Condition().IsAchievement(), isVideo = quest.IsKind(QUEST_TYPE2::ADS);
    int amount = static_cast<int>(quest.sumReward);
    if (IsGold(quest.reward)) {
        using enum Earn_gold;
        AnalyticDataCollector::ClaimGoldQuest(isDaily, amount);
        AnalyticsManager::EarnGold(isVideo ? viewads : isDaily ? dailyquest : achievement, amount);
    } else if (IsCrystal(quest.reward)) {
        using enum Earn_crystal;
        AnalyticDataCollector::ClaimGemQuest(isDaily, amount);
        AnalyticsManager::EarnCrystal(isVideo ? viewads : isDaily ? dailyquest : achievement, amount);
    }
    bool isReported =
        quest.strCondition == "USE_BOOSTER_ACHIEVEMENTS" || quest.strCondition == "ANY_ENEMY_ACHIEVEMENTS";
    if (isReported && Quests().GetQuest(quest.strCondition)->isFinishAll)
        AnalyticsManager::ClaimedAchievement(quest.strCondition, amount);

    TutFocusController::Complete(isDaily ? TutorialData::DailyQuest : TutorialData::Achievement);
}

void RefreshScreen() {
    if (IQuestMNG::IsOpen()) IQuestMNG::Instance()->UpdateUI();
}

}   // namespace

void ItemQuest::SetContentView(const IQuest& quest, bool isFirst) {
    condition = quest.strCondition;
    isClaimed = false;
    lb_quest_name->text = UILocalization::GetLocalizedValue(quest.name);
    lb_decs->text = quest.RequirementText();
    lb_decs->GetNode()->SetActive(quest.description != quest.name);

    const ItemConfig& items = UIConfig::Instance().GetItemConfig();
    img_reward->SetPicture(items.GetSpriteItemWithName(quest.reward));
    img_bg_reward->SetPicture(items.GetSpriteBgItem(quest.reward));
    pieceImg->SetActive(items.GetListItemPieceShip().contains(quest.reward));
    lb_reward->text = FormatAmount(static_cast<int>(quest.sumReward));
    lb_reward->GetNode()->SetActive(quest.sumReward != 0);

    bool isGift = quest.IsKind(QUEST_TYPE2::LOGIN);
    background->SetPicture(isGift || quest.CanClaim() ? "Menu/Parts/panel_done" : "Menu/Parts/panel");
    content->alpha = background->alpha = quest.isFinishAll ? completedAlpha : 1;
    stamp->SetActive(quest.isFinishAll);
    progressQuest->Set(isGift ? 1 : quest.Fraction());
    lb_progress->text = isGift             ? "1/1"
                        : quest.CanClaim() ? UILocalization::GetLocalizedValue("txt_completed")
                                           : quest.ProgressText();
    StyleQuestProgress(*progressFill, *lb_progress, isGift || quest.CanClaim());
    ShowButton(quest, isFirst);
}

void ItemQuest::ShowButton(const IQuest& quest, bool isFirst) {
    Button* shown = btnDoing;
    if (quest.IsKind(QUEST_TYPE2::LOGIN)) shown = btn_open;
    else if (quest.isFinishAll) shown = nullptr;
    else if (quest.isFinish) shown = isFirst ? btnClaimFirst : btn_claim;
    else if (quest.IsKind(QUEST_TYPE2::ADS)) shown = btnWatchAds;
    else if (quest.Condition().IsAchievement()) shown = btn_claim;
    for (Button* button : {btnClaimFirst, btn_claim, btnDoing, btnWatchAds, btn_open})
        button->GetNode()->SetActive(button == shown);

    bool isLocked = LockOf(quest.Condition().place).has_value();
    for (Button* button : {btnClaimFirst, btn_claim}) button->SetInteractable(quest.isFinish);
    btnDoing->SetInteractable(!isLocked);
    doingLock->SetActive(isLocked && shown == btnDoing);
    if (shown == btnWatchAds) CheckTimeAds();
}

// The rewarded video

void ItemQuest::Update() {
    if (btnWatchAds->GetNode()->IsActive()) CheckTimeAds();
}

void ItemQuest::CheckTimeAds() {
    int wait = Static::resetAdsQuestTime - Save().TimesSinceLastWatchAdsQuest();
    bool isWaiting = wait >= 0, isReady = !isWaiting && AdsManager::IsNetworkAvailable();
    btnWatchAds->SetInteractable(isReady);
    watchIcon->GetNode()->SetActive(isWaiting || isReady);
    watchIcon->SetPicture(isWaiting ? "Menu/Icons/clock" : "Menu/Icons/advertisement");
    watchText->text = isWaiting ? Static::FormatTime(wait)
                                : UILocalization::GetLocalizedValue(isReady ? "txt_watch_ads" : "btn_ads_noconnection");
    if (isWaiting) isOfferReported = false;
    if (isWaiting || !IsActiveAndEnabled() || std::exchange(isOfferReported, true)) return;
    AnalyticsManager::ShowAdsQuest();
    if (IQuest* quest = Quests().GetQuest(condition)) Quests().SetViewed(*quest);
}

void ItemQuest::Watch_OnClick() {
    AnalyticsManager::ShowAdsQuestClick();
    AdsManager::ShowRewardVideoAds([](bool watched) {
        if (!watched) return;
        Quests().CountWatchedVideo();
        RefreshScreen();
        AnalyticsManager::ShowAdsQuestClickComplete();
    });
}

// The other buttons

void ItemQuest::Open_OnClick() {
    PopupDailyGift::Open([] {
        const IQuest* quest = Quests().GetQuest("LOGIN");
        if (!quest) return;
        ReportClaim(*quest);
        Quests().ClaimDailyGiftQuest();
    });
}

void ItemQuest::Doing_OnClick() {
    UINavigatorController& navigator = *UINavigatorController::Instance();
    switch (QuestCondition::Find(condition)->place) {
        case Place::Campaign: return navigator.SwitchToPlay(MODE_PLAY::CAMPAIGN);
        case Place::Endless: return navigator.SwitchToPlay(MODE_PLAY::ENDLESS);
        case Place::Hangar: return navigator.SwitchTab(TAB_TYPE::TAB_UPGRADE);
        case Place::LootBoxes: return navigator.SwitchTab(TAB_TYPE::TAB_GACHA);
        case Place::None: return;
    }
}

void ItemQuest::ShowLockedTooltip() {
    if (auto feature = LockOf(QuestCondition::Find(condition)->place)) {
        ShowLockedToolTip(*doingLock, *feature);
    }
}

// The reward is granted and saved at once; the effect only shows it.
void ItemQuest::CLaim_OnClick() {
    const IQuest* quest = Quests().GetQuest(condition);
    if (isClaimed || !quest) return;
    IQuest claimed = *quest;
    if (!Quests().Claim(condition)) return;
    isClaimed = true;
    for (Button* button : {btnClaimFirst, btn_claim}) button->SetInteractable(false);
    ReportClaim(claimed);
    ShowEffClaim(claimed.reward);
    IQuestMNG::Instance()->RefreshAfterClaim();
}

void ItemQuest::ShowEffClaim(ITEM_NAME item) {
    CoinEffectController::Play(item, img_bg_reward->GetNode()->WorldPosition());
    shine->SetActive(false);   // restarts the particles
    shine->SetActive(true);
    Blink(img_bg_reward, 0.25f);
    if (OutGameSound* sound = OutGameSound::Instance()) sound->PlaySoundClaimGem();
}

COMPONENT(ItemQuest)
