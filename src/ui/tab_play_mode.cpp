/*
 * Chooses the page of the map by play mode, though the campaign's is the one that opens for all of
 * them: hard mode and endless switch to it and then explain themselves in a tooltip at their own
 * button. Enabled takes the mode from UIPlayerInfor, and SetTabCampaign writes CAMPAIGN back
 * there, so that is the stored mode after any switch.
 */
#include "ui/tab_play_mode.h"

#include "core/event_dispatcher.h"
#include "core/ui_localization.h"
#include "ui/check_live_time.h"

void TabPlayMode::Enabled() {
    SwitchTab(UIPlayerInfor::Instance()->curModePlay);
    // The navigator reads this flag when it starts, to reopen the map; once the map is up the
    // request is used up.
    UIPlayerInfor::Instance()->isAtLevelMap = false;
}

void TabPlayMode::SwitchTab(MODE_PLAY mode) {
    if (mode == MODE_PLAY::HARD_CAMPAIGN) SetTabHardMode();
    else if (mode == MODE_PLAY::ENDLESS) SetTabEndLess();
    else SetTabCampaign();
}

void TabPlayMode::SelectTab() {
    // All three toggles are set, not just the campaign's, so that one the player has just pressed
    // goes off again.
    for (Node* tab : {btnCampaign, btnHardCampaign, btnTabEndless}) tab->Get<Toggle>()->Set(tab == btnCampaign);
}

void TabPlayMode::SetTabCampaign() {
    SelectTab();
    tab_Campaign->SetActive(true);
    UIPlayerInfor::Instance()->curModePlay = MODE_PLAY::CAMPAIGN;
    PostEvent(EventID::CHANGE_BG_NORMAL);
}

namespace {

// The mode's battle is still to come, or the player has not got so far.
void SayWhyNot(const Node& button, UNLOCK_PROGRESS feature) {
    UINavigatorController::Instance().ShowToolTip(button,
                                                  CheckLiveTime::IsUnlockProgression(feature)
                                                      ? UILocalization::GetLocalizedValue("lb_comming_soon")
                                                      : UINavigatorController::GetToolTipContentProgression(feature));
}

}   // namespace

void TabPlayMode::SetTabHardMode() {
    SetTabCampaign();
    SayWhyNot(*btnHardCampaign, UNLOCK_PROGRESS::UNLOCK_CAMPAIGN_HARD);
}

void TabPlayMode::SetTabEndLess() {
    SetTabCampaign();
    SayWhyNot(*btnTabEndless, UNLOCK_PROGRESS::UNLOCK_ENDLESS);
}

bool TabPlayMode::Back() {
    UINavigatorController::Instance().BackMenu_OnClick();
    return true;
}

COMPONENT(TabPlayMode)
