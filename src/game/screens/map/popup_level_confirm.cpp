#include "game/screens/map/popup_level_confirm.h"

#include "game/battle/hud/ui_navi_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/core/event_dispatcher.h"
#include "game/core/out_game_sound.h"
#include "game/core/ui_localization.h"
#include "game/data/config/ui_config.h"
#include "game/data/formula.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/screens/hangar/create_select_ship_drone.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/session/quests/quest_data_collection.h"
#include "game/session/tutorial_triggers.h"
#include "game/session/ui_player_infor.h"
#include "game/ui/screen_preview.h"
#include "game/ui/tooltips.h"
#include "game/ui/tut_focus_controller.h"

// For the ratio of the ship's power to the level's.
static const char* PowerColor(float ratio) {
    if (ratio <= 0.5f) return "#FF1C00FF";
    if (ratio < 0.9f) return "#FFC800FF";
    if (ratio < 1.1f) return "#FFFFFFFF";
    return ratio < 1.5f ? "#00DE1EFF" : "#808080FF";
}

void PopupLevelConfirm::Start() { RegisterListener(*this, EventID::UpdateGoldAndRuby, &PopupLevelConfirm::UpdateGold); }

void PopupLevelConfirm::OnEnable() {
    if (FaderScene::IsAtHome()) UIPlayerInfor::Instance()->listBoosterPreActived.clear();
    UpdateGold();
}

void PopupLevelConfirm::UpdateGold() { txt_cur_gold->text = FormatAmount(Save().Gold()); }

void PopupLevelConfirm::ShowPopup(int level, MODE_PLAY playMode) {
    curLevel = level;
    currentPlayMode = playMode;
    const char* title = playMode == MODE_PLAY::HARD_CAMPAIGN ? "txt_level_select_hard" : "txt_level_select";
    txt_level->text = UILocalization::GetLocalizedValue(title, level);
    ShowRequirement();
    ShowRewards();
    ShowLevelDifficulty();
}

void PopupLevelConfirm::ShowRequirement() {
    bool isHard = currentPlayMode == MODE_PLAY::HARD_CAMPAIGN;
    int required = std::max(Static::GetStarLevelRequirement(curLevel), 0);
    bool hasEnoughStars = isHard || Save().TotalStar() >= required;
    btnPlay->SetInteractable(hasEnoughStars);
    btnPlay->GetNode()->Child("Icon")->SetActive(!hasEnoughStars);
    btn_tooltip_star->GetNode()->SetActive(!hasEnoughStars);
    ShowMissingStarsOnPress(*btn_tooltip_star);
    starsMissing->SetActive(!hasEnoughStars);
    txt_sum_star->text = std::to_string(Save().TotalStar());
    txt_star_require->text = "/" + std::to_string(required);
    int rating = Save().GetStarRatingByLevel(curLevel, isHard);
    for (size_t star = 0; star < g_star.size(); ++star) {
        g_star[star]->GetNode()->SetActive(hasEnoughStars);
        g_star[star]->SetPicture(static_cast<int>(star) < rating ? "Menu/Parts/star_won" : "Menu/Parts/star_empty");
    }
    btnSwitchShip->SetInteractable(Save().GetListShips().size() >= 2);
}

void PopupLevelConfirm::ShowLevelDifficulty() {
    const ShipInfo* ship = Save().GetShipInfo(Save().CurrentSelectedShipId());
    if (!ship) return;
    img_cur_ship->SetPicture(CreateSelectShipDrone::SelectedShipSprite());
    shipName->text = std::string(EnumName(ship->shipName)) + " Lv." + std::to_string(ship->level);
    for (size_t mark = 0; mark < stars.size(); ++mark) {
        stars[mark]->Get<Sprite>()->SetPicture(static_cast<int>(mark) <= ship->evolve ? "Menu/Parts/rank_won"
                                                                                      : "Menu/Parts/rank_empty");
    }
    // A hard level's number says nothing about the power that it needs.
    const bool isHard = currentPlayMode == MODE_PLAY::HARD_CAMPAIGN;
    for (Node* part : power) part->SetActive(!isHard);
    txt_hard_equal->GetNode()->SetActive(isHard);
    txt_hard_equal->text =
        UILocalization::GetLocalizedValue("txt_as_hard_as_level", Formula::GetCampaignLevelOfHardLevel(curLevel));

    int requiredPower = Formula::GetLevelDifficulty(curLevel);
    int ownPower =
        static_cast<int>(UIPlayerInfor::Instance()->GetPowerAfterUpLevelShip(ship->shipId, ship->level, ship->evolve));
    txt_powerShip->text = std::to_string(requiredPower);
    txt_cur_power->text = std::to_string(ownPower);
    float ratio = static_cast<float>(ownPower) / static_cast<float>(std::max(requiredPower, 1));
    constexpr float markerFraction = 0.745f;   // position of the bar's required-power marker
    powerBar->Set(std::min(ratio * markerFraction, 1.0f));
    powerFill->SetPicture(ratio < 0.9f ? "Menu/Parts/progress_orange" : "Menu/Parts/progress_mint");
    txt_powerShip->color = Static::Parse(PowerColor(ratio));
}

// One reward per star; those already received are ticked.
void PopupLevelConfirm::ShowRewards() {
    const CampaignRewardConfig& rewards = UIConfig::Instance().GetCampaignRewardConfig();
    bool isHard = currentPlayMode == MODE_PLAY::HARD_CAMPAIGN;
    std::vector<UIReward> all =
        isHard ? rewards.GetAllLevelHardModeReward(curLevel) : rewards.GetAllLevelReward(curLevel);
    std::vector<UIReward> remaining =
        isHard ? rewards.GetRewardLevelHardMode(curLevel) : rewards.GetRewardLevel(curLevel);
    for (size_t index = 0; index < listViewReward.size(); ++index) {
        listViewReward[index]->GetNode()->SetActive(index < all.size());
        if (index >= all.size()) continue;
        bool isReceived = std::ranges::find(remaining, all[index].itemReward, &UIReward::itemReward) == remaining.end();
        listViewReward[index]->Show(all[index].itemReward, all[index].sumReward, isReceived);
    }
}

void PopupLevelConfirm::SwitchShip_OnClick() {
    CreateSelectShipDrone::SelectNextShip();
    ShowLevelDifficulty();
}

void PopupLevelConfirm::SelectShip_OnClick() {
    CreateSelectShipDrone::Init([self = Ref(this)] {
        if (self) self->ShowLevelDifficulty();
    });
}

void PopupLevelConfirm::Upgrade_OnClick() {
    if (UIPlayerInfor::Instance()->isInGame()) return LeaveBattleFor(TAB_TYPE::TAB_UPGRADE);
    Close();
    UINavigatorController::Instance()->SwitchTab(TAB_TYPE::TAB_UPGRADE);
}

void PopupLevelConfirm::LeaveBattleFor(TAB_TYPE tab) {
    ReportWin();
    UIPlayerInfor::Instance()->curTab = tab;
    FaderScene::Instance().GotoScreen(SCREEN_NAME::HOME);
}

// The victory popup reports a win itself before a retry. On the way to the next level this popup does, however the
// player leaves it.
void PopupLevelConfirm::ReportWin() const {
    UINaviInGame* battle = UINaviInGame::Instance();
    int level = UIPlayerInfor::Instance()->currentLevel;
    if (!battle || !GameController::Instance()->isWon() || curLevel == level) return;
    battle->ReportLevelEnd("win", Save().GetStarRatingByLevel(level, GameController::Instance()->isHardMode()),
                           "levelmap");
}

void PopupLevelConfirm::Play_OnClick() {
    bool isHard = currentPlayMode == MODE_PLAY::HARD_CAMPAIGN;
    UIPlayerInfor& player = *UIPlayerInfor::Instance();
    // A battle that was started with --level can be ahead of the campaign, and is played again all the same.
    bool isRetry = player.isInGame() && curLevel == player.currentLevel;
    if (!isRetry && !Save().IsLevelPlayable(curLevel, isHard)) return;
    if (std::exchange(isPlayPressed, true)) return;
    if (player.isShieldBoostActived || player.isOverloadBoostActived || player.isGunBoostActived) {
        TutFocusController::Complete(TutorialData::Booster);
    } else {
        IgnoreBoosterLesson();
    }
    AnalyticDataCollector::levelDirectPoint = DirectPoint::map;
    if (callBackNextLevel) callBackNextLevel();
    AnalyticDataCollector::ExitMap();
    AnalyticsManager::ExitMap();
    player.SetCurrentLevel(curLevel);
    player.SetCurrentModePlay(currentPlayMode);
    FaderScene::Instance().GotoScreen(isHard ? SCREEN_NAME::HARDMODEPLAY : SCREEN_NAME::PLAY);
    QuestDataCollection::Instance().ResetDataPlay();
    ConsumeBoost();
    if (OutGameSound* sound = OutGameSound::Instance()) sound->FadeOutBgMusicsHome();
}

void PopupLevelConfirm::ConsumeBoost() {
    UIPlayerInfor& player = *UIPlayerInfor::Instance();
    if (player.isShieldBoostActived) Save().ConsumeShieldBooster(1);
    if (player.isOverloadBoostActived) Save().ConsumeOverloadBooster(1);
    if (player.isGunBoostActived) Save().ConsumeGunBooster(1);
    player.listBoosterPreActived.clear();
}

// After a battle there is no screen behind this popup, so closing it returns to the menus.
void PopupLevelConfirm::Dismiss() {
    IgnoreBoosterLesson();
    AnalyticDataCollector::HitClose();
    if (UIPlayerInfor::Instance()->isInGame()) {
        AnalyticDataCollector::mapDirectPoint = DirectPoint::endlevel;
        UINaviInGame* battle = UINaviInGame::Instance();
        if (battle && !GameController::Instance()->isWon()) battle->ReportLevelEnd("lose", 0, "levelmap");
        ReportWin();
        FaderScene::Instance().GotoScreen(exitScreen);
    }
    Close();
}

COMPONENT(PopupLevelConfirm)

static const Node* PreviewLevel(int level, MODE_PLAY mode) {
    PopupLevelConfirm::GetInstance()->ShowPopup(level, mode);
    return PreviewPopup<PopupLevelConfirm>();
}

SCREEN_PREVIEW(
        .name = "level", .open = [] { return PreviewLevel(3, MODE_PLAY::CAMPAIGN); })
SCREEN_PREVIEW(
        .name = "level_needs_stars", .open = [] { return PreviewLevel(96, MODE_PLAY::CAMPAIGN); })
SCREEN_PREVIEW(
        .name = "level_hard", .open = [] { return PreviewLevel(16, MODE_PLAY::HARD_CAMPAIGN); })
