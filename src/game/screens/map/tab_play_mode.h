#pragma once

#include "game/screens/home/tab_screen.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "platform/ui/toggle.h"

// The single-player modes, one page each: two level maps and the endless screen.
class TabPlayMode : public TabScreen<TabPlayMode> {
public:
    void SwitchTab(MODE_PLAY mode);
    void SetTabCampaign();
    void SetTabHardMode();
    void SetTabEndLess();

    void OnEnable() override;
    void Start() override;
    void OnDisable() override;

private:
    void ShowPage(MODE_PLAY mode);
    void SelectMode(MODE_PLAY mode, const Toggle& button);   // a locked mode shows a tooltip instead
    void SetUnlockEndlessCampaignHard();

    Node *tab_Campaign = nullptr, *tab_hardCampaign = nullptr, *tab_endLess = nullptr;
    Toggle *btnNormalCampaign = nullptr, *btnHardCampaign = nullptr, *btnTabEndless = nullptr;
    METHODS(SetTabCampaign, SetTabHardMode, SetTabEndLess)
    PROPERTIES(TabScreen, tab_Campaign, tab_hardCampaign, tab_endLess, btnNormalCampaign, btnHardCampaign,
               btnTabEndless)
};
