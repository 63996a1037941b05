#pragma once

#include "game/session/ui_player_infor.h"
#include "game/ui/singleton_layer.h"
#include "platform/ui/fading_group.h"
#include "platform/ui/toggle.h"

// The hangar: switches between its pages for ships, drones and pilot training.
class UIUpgradeController : public SingletonLayer<UIUpgradeController> {
public:
    void ShowPage(TAB_UPGRADE_SWITCH page);

    void OnEnable() override;
    void Start() override;
    void OnDisable() override;
    bool OnBack() override;

private:
    // In the order of TAB_UPGRADE_SWITCH.
    std::vector<Toggle*> tabs;
    std::vector<FadingGroup*> pages;
    PROPERTIES(SingletonLayer, tabs, pages)
};
