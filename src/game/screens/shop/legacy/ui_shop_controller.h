#pragma once

#include "game/screens/home/tab_screen.h"
#include "platform/ui/button.h"

// The old shop, for developers: every product of the catalogue, and boosters for gold.
class UIShopController : public TabScreen<UIShopController> {
public:
    void ShowTabCrystal_OnClick() { ShowTab(true); }
    void ShowTabBooster_OnClick() { ShowTab(false); }
    void ItemIap_OnClick(int row);
    void BuyBoost_OnClick(int row);
    void ClosePopupShop_OnClick() { Close(); }

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void ShowTab(bool isProducts);
    void UpdateUI();

    Node *listViewCrystal = nullptr, *listViewBooster = nullptr;
    METHODS(ShowTabCrystal_OnClick, ShowTabBooster_OnClick, ClosePopupShop_OnClick)
    PROPERTIES(TabScreen, listViewCrystal, listViewBooster)
};
