#include "game/screens/results/popup_defeat.h"

#include "game/battle/hud/ui_navi_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/core/in_game_sound.h"
#include "game/core/ui_localization.h"
#include "game/data/config/ui_config.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/monetization/ads_manager.h"
#include "game/session/random_reward.h"
#include "game/session/ui_player_infor.h"
#include "game/ui/screen_preview.h"
#include "game/ui/video_button.h"

COMPONENT(PopupDefeat)

namespace {

constexpr float progressSpeed = 0.5f;   // fraction of the bar per second
// Losing on purpose never pays better than winning. Flying well until then and crashing earns at most two thirds of the
// gold a second of a first win. It would still earn twice that of a repeated one, so levels already won offer no bonus.
constexpr float minBonusTime = 75;   // s

int LevelNumber() { return UIPlayerInfor::Instance()->currentLevel; }

}   // namespace

void PopupDefeat::ShowPopupDefeat() {
    Open();
    btnBonus->GetNode()->SetActive(false);
    if (Time::Now() >= minBonusTime && !UINaviInGame::Instance()->isLevelPassed()) OfferBonus();
    isWatchedAds = false;
    popupReceivedBooster->SetActive(false);
    ShowProgress(0);
    StartCoroutine(ShowPercentTimer());
    PlayDefeatMusic();
    CheckShowBooster();
    ShowTutorialPointer();
}

// Level progress

Coroutine PopupDefeat::ShowPercentTimer() {
    co_await Seconds(0.02f);
    float shown = 0;
    do {
        ShowProgress(shown);
        shown += progressSpeed * Time::Delta();
        co_await NextFrame();
    } while (shown < curPercent);
    ShowFloatAds();
}

void PopupDefeat::ShowProgress(float fraction) {
    lb_percent_killer->text = std::to_string(static_cast<int>(fraction * 100)) + "%";
    m_progress->fillAmount = fraction;
    ship->SetLocalPosition({m_progress->LocalRect().min.x + fraction * m_progress->Size().x, ship->LocalPosition().y});
}

// Rewarded video for a booster

void PopupDefeat::CheckShowBooster() {
    bool isReady = LabelVideoButton(*btnBooster, "btn_free_booster");
    btnBooster->GetNode()->SetActive(true);
    btnBooster->SetInteractable(isReady);
    if (isReady) AnalyticsManager::ShowAdsBooster(LevelNumber());
}

void PopupDefeat::BoosterOnClick() {
    if (isWatchedAds) return;
    AnalyticsManager::ShowAdsBoosterClick(LevelNumber());
    isWatchedAds = AdsManager::ShowRewardVideoAds([self = Ref(this)](bool watched) {
        if (!self) return;
        self->isWatchedAds = watched;
        if (watched) self->GiveBooster();
    });
}

void PopupDefeat::GiveBooster() {
    const BoosterConfig& booster = Random::gameplay.Pick(UIConfig::Instance().GetBoostConfig().GetListBooster());
    UIPlayerInfor::Instance()->AddReward(ItemOf(booster.type), 1);
    UIPlayerInfor::Instance()->listBoosterPreActived.push_back(booster.type);
    boosterSlot->SetPicture(booster.spSlotFill);
    boosterFill->SetPicture(booster.spFill);
    popupReceivedBooster->SetActive(true);
    btnBooster->GetNode()->SetActive(false);
    AnalyticsManager::ShowAdsBoosterClickComplete();
}

// A one-time consolation bonus. The more gold was collected, the smaller the multiplier.
void PopupDefeat::OfferBonus() {
    auto gold = static_cast<float>(GameController::Instance()->collectedGold);
    float fixed = gold <= 500 ? 200 : gold <= 1000 ? 300 : 600;
    float scaled = gold * (gold <= 200 ? 2 : gold <= 500 ? 1.5f : gold <= 1000 ? 1.2f : 1);
    bonus = static_cast<int>(Random::gameplay.Float(std::min(fixed, scaled), std::max(fixed, scaled)));
    btnBonus->GetNode()->SetActive(true);
    btnBonus->GetNode()->Child("Text")->Get<Text>()->text =
        UILocalization::GetLocalizedValue("btn_salvage_coins", FormatAmount(bonus));
}

void PopupDefeat::Bonus_OnClick() {
    if (!btnBonus->GetNode()->IsActive() || !btnBonus->IsInteractable()) return;
    btnBonus->SetInteractable(false);   // it keeps its place, so that a second tap can't hit another button
    UIPlayerInfor::Instance()->AddGold(bonus);
    if (InGameSound* sound = InGameSound::Instance()) sound->GetItemSound("gold");
    btnBonus->GetNode()->Child("Text")->Get<Text>()->text =
        UILocalization::GetLocalizedValue("txt_gold_bonus_received", FormatAmount(bonus));
}

// Navigation

void PopupDefeat::Upgrade_OnClick() {
    AnalyticDataCollector::upgradeDirectPoint = DirectPoint::defeat_popup;
    UIPlayerInfor::Instance()->curTab = TAB_TYPE::TAB_UPGRADE;
    LeaveTo(SCREEN_NAME::HOME, &InGameSound::ButtonMainMenu);
}

void PopupDefeat::Retry_Onclick() { LeaveToLevel(LevelNumber(), DirectPoint::previous_level); }

static const Node* PreviewDefeat() {
    GameController::Instance()->collectedGold = 1240;
    GameController::Instance()->LoseBattle(false);
    Node* popup = Scene::Find("UICanvas")->Child("Defeat");
    popup->Get<PopupDefeat>()->OfferBonus();
    return popup;
}

SCREEN_PREVIEW(.name = "defeat", .scene = "SceneInGame", .open = PreviewDefeat, .settleTime = 2.5f)
