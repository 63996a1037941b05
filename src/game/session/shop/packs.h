#pragma once

#include <string>
#include <vector>

#include "game/core/references.h"
#include "game/data/reward.h"
#include "game/services/monetization/purchaser.h"

// The moments at which an offer may come up.
enum class ScreenOffer { START, DEFEAT, BACK_TO_MAIN_MENU };

// How and when a product is sold: a row of Data/packs.json. Its price and contents are in the product catalogue.
struct ItemCrystalsPacksData {
    static const std::vector<ItemCrystalsPacksData>& All();   // in display order
    static const ItemCrystalsPacksData* Find(std::string_view productId);

    bool IsEvolvePack() const;
    bool IsRunningLicense() const;      // then it can't be bought
    bool CanEvolve(int shipId) const;   // an evolve pack for that ship's rarity, and it has a further rank
    // The ship whose pieces an evolve pack holds: if possible the one it is bound to, or else the selected one. -1 if
    // no ship needs them.
    int ShipId() const;
    std::string DescriptionKey() const;
    std::vector<UIReward> Contents() const;
    // Returns false, without calling the listener, if the purchase couldn't be started.
    bool Buy(PurchaseListener listener) const;

    std::string mProductId;
    TypeCrystalsPacks typeCrystalsPacks = TypeCrystalsPacks::Crystal;
    SpriteName picture;
    Optional<TextKey> name, description;
    int salePercent = 0;   // crystal packs: how many of the crystals are a bonus

    // Conditions for offering it.
    int priority = 0;      // the highest comes first
    int time_exists = 0;   // hours from the offer's start; 0: no limit
    int level_min = 0, level_max = 1000;
    int sum_iap = 0;          // earlier purchases
    int sum_use_revive = 0;   // revives in this hour
    std::vector<ScreenOffer> listScreenOffer;

    RECORD(mProductId, typeCrystalsPacks, picture, name, description, salePercent, priority, time_exists, level_min,
           level_max, sum_iap, sum_use_revive, listScreenOffer)
};

// Grants, once, a second copy of the large rare evolve packs that were bought. Returns what was granted.
std::vector<UIReward> GrantPurchaseCompensation();
