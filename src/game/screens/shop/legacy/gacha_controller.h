#pragma once

#include "game/data/reward.h"
#include "game/screens/home/tab_screen.h"
#include "game/screens/shop/price_label.h"
#include "platform/ui/button.h"

// The old loot tab, for developers. It holds one LootBox.
class GachaController : public TabScreen<GachaController> {
public:
    void OnEnable() override;
    void OnDisable() override;
    PROPERTIES(TabScreen)
};

// The old classic box: it rolls a rarity for each reward, then any entry of that rarity.
class LootBox : public Component {
public:
    static ITEM_TYPE RarityOfRoll(int roll);   // 0 to 99

    void OpenLootBox();
    void WatchAds_OnClick();
    void ShowDetail_OnClick() { g_Extent->SetActive(!g_Extent->IsActive()); }

    void Start() override;

private:
    void UpdateUI();
    void Deliver();

    Button* btnOpen = nullptr;
    PriceLabel* price = nullptr;
    Node* g_Extent = nullptr;
    METHODS(OpenLootBox, WatchAds_OnClick, ShowDetail_OnClick)
    PROPERTIES(Component, btnOpen, price, g_Extent)
};
