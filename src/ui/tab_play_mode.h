#pragma once

#include "ui/singleton_layer.h"
#include "ui/ui_navigator_controller.h"

// The maps of the ways to play alone, one page at a time.
class TabPlayMode : public SingletonLayer<TabPlayMode> {
public:
    void SwitchTab(MODE_PLAY mode);
    void SetTabCampaign();
    void SetTabHardMode();
    void SetTabEndLess();
    bool Back() override;

    void Enabled() override;

private:
    void SelectTab();

    Node *tab_Campaign = nullptr, *btnCampaign = nullptr, *btnHardCampaign = nullptr, *btnTabEndless = nullptr;
    CALLED(SetTabCampaign, SetTabHardMode, SetTabEndLess)
    AUTHORED(SingletonLayer, tab_Campaign, btnCampaign, btnHardCampaign, btnTabEndless)
};
