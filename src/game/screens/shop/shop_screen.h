#pragma once

#include "game/screens/home/tab_screen.h"
#include "game/screens/shop/pack_card.h"
#include "game/screens/shop/supply_card.h"
#include "platform/ui/scroll_view.h"
#include "platform/ui/toggle.h"

enum class ShopPage { Packs, Supplies };

// The shop tab: packs for money, and the supply shop.
class ShopCrystalSupplyController : public TabScreen<ShopCrystalSupplyController> {
public:
    // Switches to the shop tab, unless it is locked.
    static void Open(ShopPage page);
    // Says that the player lacks this currency, with a button that leads to the packs.
    static void OfferPacks(ItemSupplyTypeCurrency lacking);

    void SetActiveTab(ShopPage page);
    void ShowPacks() { SetActiveTab(ShopPage::Packs); }
    void ShowSupplies() { SetActiveTab(ShopPage::Supplies); }
    void ResetSupplyShopOnClick();
    void ShowNewStock();

    void OnCreate() override;
    void OnEnable() override;
    void Update() override;
    void OnDisable() override;

private:
    void UpdatePacks(bool isForced);
    void UpdateSupplies();
    void FollowHomeButtons();

    std::vector<PackCard*> packCards;
    std::vector<SupplyCard*> supplyCards;

    Toggle *btnCrystalPack = nullptr, *btnSupplyPack = nullptr;
    ScrollView* packList = nullptr;
    PackCard* featured = nullptr;
    Node *crystalGrid = nullptr, *packGrid = nullptr;
    Node *supplyPage = nullptr, *supplyGrid = nullptr, *btResetSupplyShop = nullptr;
    Text* restockTime = nullptr;
    PriceLabel* resetPrice = nullptr;
    METHODS(ShowPacks, ShowSupplies, ResetSupplyShopOnClick)
    PROPERTIES(TabScreen, btnCrystalPack, btnSupplyPack, packList, featured, crystalGrid, packGrid, supplyPage,
               supplyGrid, btResetSupplyShop, restockTime, resetPrice)
};
