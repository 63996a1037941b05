#include "game/screens/map/tab_play_mode.h"

#include "game/core/event_dispatcher.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/session/check_live_time.h"
#include "game/session/ui_player_infor.h"
#include "game/ui/screen_preview.h"
#include "game/ui/tooltips.h"

namespace {

// The campaign needs no unlocking.
std::optional<UNLOCK_PROGRESS> FeatureOf(MODE_PLAY mode) {
    if (mode == MODE_PLAY::HARD_CAMPAIGN) return UNLOCK_PROGRESS::UNLOCK_CAMPAIGN_HARD;
    if (mode == MODE_PLAY::ENDLESS) return UNLOCK_PROGRESS::UNLOCK_ENDLESS;
    return std::nullopt;
}

}   // namespace

void TabPlayMode::OnEnable() {
    SetUnlockEndlessCampaignHard();
    SwitchTab(UIPlayerInfor::Instance()->curModePlay);
    AnalyticDataCollector::EnterMap();
    AnalyticsManager::EnterMap();
}

void TabPlayMode::Start() { UIPlayerInfor::Instance()->isAtLevelMap = false; }

void TabPlayMode::OnDisable() {
    TabScreen::OnDisable();
    AnalyticDataCollector::ExitMap();
    AnalyticsManager::ExitMap();
    PostEvent(EventID::CHANGE_BG_NORMAL);
}

void TabPlayMode::SetUnlockEndlessCampaignHard() {
    const std::pair<Toggle*, UNLOCK_PROGRESS> modes[] = {{btnHardCampaign, UNLOCK_PROGRESS::UNLOCK_CAMPAIGN_HARD},
                                                         {btnTabEndless, UNLOCK_PROGRESS::UNLOCK_ENDLESS}};
    for (auto [button, feature] : modes) {
        bool isUnlocked = CheckLiveTime::IsUnlockProgression(feature);
        button->GetNode()->Child("Icon")->SetActive(!isUnlocked);
        button->GetNode()->Child("Text")->Get<Text>()->alpha = isUnlocked ? 1 : 0.65f;
    }
}

void TabPlayMode::SwitchTab(MODE_PLAY mode) {
    std::optional<UNLOCK_PROGRESS> feature = FeatureOf(mode);
    ShowPage(feature && CheckLiveTime::IsUnlockProgression(*feature) ? mode : MODE_PLAY::CAMPAIGN);
}

void TabPlayMode::ShowPage(MODE_PLAY mode) {
    constexpr float scaleTime = 0.2f;   // s, for the tab labels
    constexpr float selectedFontSize = 30;
    bool isHard = mode == MODE_PLAY::HARD_CAMPAIGN;
    const std::tuple<MODE_PLAY, Toggle*, Node*> pages[] = {
        {MODE_PLAY::CAMPAIGN, btnNormalCampaign, tab_Campaign},
        {MODE_PLAY::HARD_CAMPAIGN, btnHardCampaign, tab_hardCampaign},
        {MODE_PLAY::ENDLESS, btnTabEndless, tab_endLess}};
    for (auto [pageMode, button, page] : pages) {
        bool isSelected = pageMode == mode;
        page->SetActive(isSelected);
        button->Set(isSelected);
        // The font size changes rather than the scale, so that the padlock stays beside the label.
        Text* label = button->GetNode()->Child("Text")->Get<Text>();
        TweenValue(label, label->fontSize, isSelected ? selectedFontSize : selectedFontSize / 1.2f, scaleTime,
                   [label](float size) { label->fontSize = size; }, {.realTime = true});
    }
    UIPlayerInfor::Instance()->curModePlay = mode;
    PostEvent(isHard ? EventID::CHANGE_BG_HARD_MODE : EventID::CHANGE_BG_NORMAL);
}

void TabPlayMode::SetTabCampaign() { ShowPage(MODE_PLAY::CAMPAIGN); }

void TabPlayMode::SetTabHardMode() { SelectMode(MODE_PLAY::HARD_CAMPAIGN, *btnHardCampaign); }

void TabPlayMode::SetTabEndLess() { SelectMode(MODE_PLAY::ENDLESS, *btnTabEndless); }

void TabPlayMode::SelectMode(MODE_PLAY mode, const Toggle& button) {
    UNLOCK_PROGRESS feature = *FeatureOf(mode);
    if (CheckLiveTime::IsUnlockProgression(feature)) return ShowPage(mode);
    ShowPage(UIPlayerInfor::Instance()->curModePlay);
    ShowLockedToolTip(*button.GetNode(), feature);
}

COMPONENT(TabPlayMode)

static const Node* PreviewMap(MODE_PLAY mode) {
    UINavigatorController::Instance()->SwitchToPlay(mode);
    return LayerManager::Instance()->GetNode();
}

SCREEN_PREVIEW(
        .name = "map", .open = [] { return PreviewMap(MODE_PLAY::CAMPAIGN); })
SCREEN_PREVIEW(
        .name = "map_early", .levelsWon = 0, .open = [] { return PreviewMap(MODE_PLAY::CAMPAIGN); })
SCREEN_PREVIEW(
        .name = "map_hard", .open = [] { return PreviewMap(MODE_PLAY::HARD_CAMPAIGN); })
SCREEN_PREVIEW(
        .name = "endless", .open = [] { return PreviewMap(MODE_PLAY::ENDLESS); })
