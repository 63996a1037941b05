#pragma once

#include "game/screens/home/tab_screen.h"
#include "game/session/ui_player_infor.h"
#include "platform/ui/fading_group.h"
#include "platform/ui/toggle.h"

// The hangar: switches between its pages for ships, drones and pilot training.
class UIUpgradeController : public TabScreen<UIUpgradeController> {
public:
    void ShowPage(TAB_UPGRADE_SWITCH page);

    void OnEnable() override;
    void Start() override;
    void OnDisable() override;

private:
    // In the order of TAB_UPGRADE_SWITCH.
    std::vector<Toggle*> tabs;
    std::vector<FadingGroup*> pages;
    PROPERTIES(TabScreen, tabs, pages)
};
