#include "game/battle/modes/endless_controller.h"
#include "game/core/event_dispatcher.h"
#include "game/core/out_game_sound.h"
#include "game/core/ui_localization.h"
#include "game/data/config/ui_config.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/screens/hangar/create_select_ship_drone.h"
#include "game/screens/rewards/reward_cell.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/ui/fader_scene.h"
#include "platform/base/clock.h"
#include "platform/ui/button.h"
#include "platform/ui/progress_bar.h"

// A daily reward and the number of waves that earns it.
class EndlessMilestone : public Component {
public:
    void Show(const EndlessReward& reward, bool isReceived) {
        disc->SetPicture(isReceived ? "Screens/Start/Parts/milestone_reached" : "Screens/Start/Parts/milestone");
        waves->text = std::to_string(reward.requireWavePassed);
        waves->color = Static::Parse(isReceived ? "#0A0E1AFF" : "#F4F8FFFF");
        cell->Show(reward.reward, static_cast<float>(reward.sumReward), isReceived);
        using enum ITEM_NAME;
        bool isPiece = reward.reward == RANDOM_EPIC_SHIP || reward.reward == RANDOM_RARE_SHIP || reward.reward == PIECE;
        pieceMark->SetActive(isPiece && !isReceived);
        if (isPiece || reward.reward == RANDOM_BOOSTER) amount->text = "x" + amount->text;
    }

private:
    Sprite* disc = nullptr;
    Text *waves = nullptr, *amount = nullptr;
    Node* pieceMark = nullptr;
    RewardCell* cell = nullptr;
    PROPERTIES(Component, disc, waves, amount, pieceMark, cell)
};

// The endless page: the selected ship's start wave, the record, and today's rewards.
class UIEndLessController : public Component {
public:
    void ShowPopupSelectShip();
    void PlayEndless_OnClick();

    void Start() override { RegisterListener(*this, EventID::CHANGE_LANG, &UIEndLessController::LoadContent); }
    void OnEnable() override;

private:
    void LoadContent();
    Coroutine CowndownTimeResetReward();

    Sprite* img_ship_choose = nullptr;
    Text *lb_level = nullptr, *lb_best_wave = nullptr, *lb_sumStars = nullptr, *txt_time_cowndown = nullptr;
    std::vector<EndlessMilestone*> listViewReward;
    ProgressBar* progress = nullptr;   // runs from the first milestone to the last
    METHODS(ShowPopupSelectShip, PlayEndless_OnClick)
    PROPERTIES(Component, img_ship_choose, lb_level, lb_best_wave, lb_sumStars, txt_time_cowndown, listViewReward,
               progress)
};

COMPONENT(EndlessMilestone)
COMPONENT(UIEndLessController)

void UIEndLessController::OnEnable() {
    LoadContent();
    StartCoroutine(CowndownTimeResetReward());
    AnalyticDataCollector::PickModeEndless();
}

void UIEndLessController::LoadContent() {
    const ShipInfo* ship = Save().GetShipInfo(Save().CurrentSelectedShipId());
    lb_level->text = std::to_string(ship ? EndlessController::StartWaveOf(*ship) : 1);
    lb_best_wave->text = UILocalization::GetLocalizedValue("txt_best_wave", Save().GetHighestEndlessPassedWave());
    lb_sumStars->text = std::to_string(Save().TotalStar());
    img_ship_choose->SetPicture(CreateSelectShipDrone::SelectedShipSprite());

    int received = Save().NumEndlessRewardReceived();
    for (int index = 0; EndlessMilestone * milestone : listViewReward) {
        const EndlessReward* reward = UIConfig::Instance().GetEndlessConfig().GetReward(index);
        milestone->GetNode()->SetActive(reward != nullptr);
        if (reward) milestone->Show(*reward, index < received);
        ++index;
    }
    progress->Set(static_cast<float>(std::max(received - 1, 0)) / static_cast<float>(listViewReward.size() - 1));
}

Coroutine UIEndLessController::CowndownTimeResetReward() {
    auto secondsLeft = [] {
        return Save().GetEndlessRewardReceivedTime() + Clock::secondsPerDay - Static::CurrentTimeInSecond();
    };
    for (;; co_await Seconds(1)) {
        if (secondsLeft() <= 0) LoadContent();   // begins the new day
        txt_time_cowndown->text = Static::FormatTimeLong(secondsLeft());
    }
}

void UIEndLessController::ShowPopupSelectShip() {
    CreateSelectShipDrone::Init([self = Ref(this)] {
        if (self) self->LoadContent();
    });
}

void UIEndLessController::PlayEndless_OnClick() {
    if (OutGameSound* sound = OutGameSound::Instance()) sound->FadeOutBgMusicsHome();
    AnalyticDataCollector::levelDirectPoint = AnalyticDataCollector::endlessDirectPoint = DirectPoint::map;
    AnalyticDataCollector::ExitMap();
    AnalyticsManager::ExitMap();
    FaderScene::Instance().GotoScreen(SCREEN_NAME::ENDLESSPLAY);
}
