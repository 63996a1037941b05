#pragma once

#include <string>
#include <vector>

#include "game/data/config/shop_config.h"

// The supply shop's stock: nine slots that refresh every four hours, or when the player pays. One is earned by watching
// an ad, two are discounted, and the best bargain is shown on the home screen.
class SupplyKeeper {
public:
    static SupplyKeeper& Instance();

    // Call before showing the shop or the home screen.
    void LoadContent();
    // Restocks if the countdown has expired.
    void RefreshSupplyShopCreateNewData();
    // Restocks after the player has paid for it.
    void ResetSupplyShopByButton();

    // A paid restock (noChangeAds) leaves the ad slot's own countdown running.
    void CreateNewSupplyShop(bool noChangeAds);
    // Saves the player's records in the same step, so that a kill can't separate the stock from what was paid for it.
    void SaveSupplyShopData() const;
    static void SaveText(const std::string& text);   // the same, for the contents of a stock file
    bool LoadSupplyShop();                           // false if no stock is saved
    bool CheckEnoughMoney(const ItemSupplyProperties& item) const;
    void SelectItemSupplyInHome();

    std::vector<ItemSupplyProperties> mListItemSupplyProperties;
    int indexItemSupplySlect = -1;   // the slot shown on the home screen

    RECORD(mListItemSupplyProperties, indexItemSupplySlect)

private:
    bool mIsContentLoaded = false;
};
