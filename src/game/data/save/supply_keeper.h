#pragma once

#include <vector>

#include "game/data/config/shop_config.h"

// The supply shop's assortment: nine places that change every four hours, or when the player pays for it. One of them
// is had for an advertisement, two are cheaper than usual, and the best bargain is shown on the home screen.
class SupplyKeeper {
public:
    static SupplyKeeper& Instance();

    // Before the shop or the home screen is shown.
    void LoadContent();
    // When the countdown is over.
    void RefreshSupplyShopCreateNewData();
    // After the player has paid for it.
    void ResetSupplyShopByButton();

    // A paid assortment leaves the advertisement's own countdown as it is.
    void CreateNewSupplyShop(bool noChangeAds);
    void SaveSupplyShopData() const;
    bool LoadSupplyShop();   // false if there is none
    bool CheckEnoughMoney(const ItemSupplyProperties& item) const;
    void SelectItemSupplyInHome();

    std::vector<ItemSupplyProperties> mListItemSupplyProperties;
    int indexItemSupplySlect = -1;   // the place shown on the home screen

    RECORD(mListItemSupplyProperties, indexItemSupplySlect)

private:
    bool mIsContentLoaded = false;
};
