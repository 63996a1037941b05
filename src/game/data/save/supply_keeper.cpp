#include "game/data/save/supply_keeper.h"

#include "game/data/config/ui_config.h"
#include "game/data/game_data.h"
#include "game/data/save/journal.h"
#include "game/data/save/save_repair.h"
#include "game/data/static.h"
#include "game/data/upcalls.h"

namespace {

constexpr const char* saveFile = "shop_data.txt";
constexpr Journal journal{"shop_journal", saveFile};
constexpr size_t slotCount = 9;
constexpr int maxOfferNumber = 100'000;     // in a save that others may have written
constexpr size_t adSlot = 5;                // in the middle
constexpr int discounts[] = {20, 40, 60};   // %
constexpr size_t discountedCount = 2;       // slots

using Offers = std::vector<ItemSupplyProperties>;

// An inclusive range of indices.
struct IndexRange {
    int first, last;
    int Pick() const { return Random::gameplay.Int(first, last + 1); }
    int PickExcept(int excluded) const {
        int index = Pick();
        while (index == excluded) index = Pick();
        return index;
    }
};

// Chooses the ship pieces or drone parts that a group sells: two rare and one epic.
void ChooseParts(Offers& offers, IndexRange rareRange, IndexRange epicRange) {
    const LootBoxConfig& loot = UIConfig::Instance().GetLootBoxConfig();
    const std::vector<UIReward>&rare = loot.GetLootBoxRare(), &epic = loot.GetLootBoxEpic();
    if (static_cast<int>(rare.size()) > rareRange.last) {
        int first = rareRange.Pick();
        int second = rareRange.PickExcept(first);
        offers[0].itemName = rare[static_cast<size_t>(first)].itemReward;
        offers[1].itemName = rare[static_cast<size_t>(second)].itemReward;
    }
    if (static_cast<int>(epic.size()) > epicRange.last) {
        offers[2].itemName = epic[static_cast<size_t>(epicRange.Pick())].itemReward;
    }
}

// `fixed` offers are always stocked; the remaining slots are filled at random from `pool`.
struct Stock {
    Offers fixed, pool;

    void Add(ItemSupplyShopConfig& group) {
        Offers& offers = group.listItemSupplyProperties;
        switch (group.type) {
            case ItemSupplyType::BoostersX5:
            case ItemSupplyType::PilotTrainingCard:
            case ItemSupplyType::GoldAds: fixed.insert(fixed.end(), offers.begin(), offers.end()); break;
            case ItemSupplyType::ClassicBox:
            case ItemSupplyType::FreeRevive: pool.insert(pool.end(), offers.begin(), offers.end()); break;
            case ItemSupplyType::Gold: AddGold(offers); break;
            case ItemSupplyType::ShipParts: AddParts(offers, {1, 4}, {1, 4}); break;
            case ItemSupplyType::DroneParts: AddParts(offers, {5, 7}, {5, 6}); break;
            case ItemSupplyType::Buff:
            case ItemSupplyType::BoostersX10: break;
        }
    }

private:
    void AddGold(const Offers& offers) {
        if (offers.size() < 2 || Random::gameplay.Int(0, 2) != 0) return;
        auto chosen = static_cast<size_t>(Random::gameplay.Int(0, static_cast<int>(offers.size())));
        fixed.push_back(offers[chosen]);
        pool.push_back(offers[(chosen + 1) % offers.size()]);
    }

    void AddParts(Offers& offers, IndexRange rareRange, IndexRange epicRange) {
        if (offers.size() < 3) return;
        ChooseParts(offers, rareRange, epicRange);
        IndexRange all{0, static_cast<int>(offers.size()) - 1};
        bool single = Random::gameplay.Int(0, 2) == 1;
        int first = all.Pick();
        int second = single ? first : all.PickExcept(first);
        fixed.push_back(offers[static_cast<size_t>(first)]);
        if (!single) fixed.push_back(offers[static_cast<size_t>(second)]);
        for (int index = 0; index <= all.last; ++index) {
            if (index != first && index != second) pool.push_back(offers[static_cast<size_t>(index)]);
        }
    }
};

void PlaceAdvertisement(Offers& offers, bool onCooldown) {
    auto found = std::ranges::find(offers, ItemSupplyTypeCurrency::GoldAds, &ItemSupplyProperties::TypeCurrency);
    if (found == offers.end() || offers.size() <= adSlot) return;
    if (onCooldown) found->IsActive = false;
    std::swap(*found, offers[adSlot]);
}

void ApplyDiscounts(Offers& offers) {
    std::vector<ItemSupplyProperties*> candidates;
    for (ItemSupplyProperties& offer : offers) {
        bool isAdOffer =
            offer.itemSupplyType == ItemSupplyType::GoldAds && offer.TypeCurrency != ItemSupplyTypeCurrency::Gold;
        if (offer.itemSupplyType != ItemSupplyType::PilotTrainingCard && !isAdOffer) candidates.push_back(&offer);
    }
    Static::Shuffle(candidates);
    candidates.resize(std::min(candidates.size(), discountedCount));
    for (ItemSupplyProperties* offer : candidates) {
        offer->CostDiscount += (offer->Cost - offer->CostDiscount) * Random::gameplay.Pick(discounts) / 100;
    }
}

}   // namespace

SupplyKeeper& SupplyKeeper::Instance() {
    static SupplyKeeper instance;
    return instance;
}

void SupplyKeeper::LoadContent() {
    const UnlockProgConfig& unlocks = UIConfig::Instance().GetUnlockConfig();
    int level = Save().GetCurrentLevelUnlockProgression();
    if (!unlocks.CheckAbleUnlockProgression(UNLOCK_PROGRESS::UNLOCK_SHOP, level)) return;
    if (!mIsContentLoaded) {
        mIsContentLoaded = true;
        if (Save().IsRefreshSupplyShop() || !LoadSupplyShop()) {
            CreateNewSupplyShop(false);
            SaveSupplyShopData();
        }
    }
    SelectItemSupplyInHome();
}

void SupplyKeeper::RefreshSupplyShopCreateNewData() {
    if (!Save().IsRefreshSupplyShop()) return;
    CreateNewSupplyShop(false);
    SaveSupplyShopData();
}

void SupplyKeeper::ResetSupplyShopByButton() {
    CreateNewSupplyShop(true);
    SaveSupplyShopData();
}

void SupplyKeeper::CreateNewSupplyShop(bool noChangeAds) {
    Stock stock;
    for (ItemSupplyShopConfig& group : UIConfig::Instance().GetSupplyShopConfig().GetItemSupplyShopConfig()) {
        stock.Add(group);
    }
    Static::Shuffle(stock.pool);
    mListItemSupplyProperties = std::move(stock.fixed);
    for (ItemSupplyProperties& offer : stock.pool) {
        if (mListItemSupplyProperties.size() < slotCount) mListItemSupplyProperties.push_back(std::move(offer));
    }
    PlaceAdvertisement(mListItemSupplyProperties, noChangeAds && Save().GetTimeRemainAdsSupplyShopReset() >= 0);
    ApplyDiscounts(mListItemSupplyProperties);
    Save().CreateNewSupplyShopTime(noChangeAds);
    SelectItemSupplyInHome();
}

void SupplyKeeper::SaveSupplyShopData() const { SaveText(Static::Encrypt(WriteRecord(*this).Write())); }

void SupplyKeeper::SaveText(const std::string& text) { journal.Save(text); }

bool SupplyKeeper::LoadSupplyShop() {
    SupplyKeeper stored;
    bool read = journal.Load([&](const std::string& text) {
        if (!ReadRecord(SanitizeSavedJson(Json::Parse(text)), stored, saveFile) ||
            stored.mListItemSupplyProperties.size() > slotCount)
            throw DataError("invalid supply shop stock");
        for (ItemSupplyProperties& offer : stored.mListItemSupplyProperties) {
            for (int* number : {&offer.Cost, &offer.CostDiscount, &offer.timeBuff, &offer.sumItem})
                *number = std::clamp(*number, 0, maxOfferNumber);
        }
    });
    if (!read || stored.mListItemSupplyProperties.empty()) return false;
    mListItemSupplyProperties = std::move(stored.mListItemSupplyProperties);
    return true;
}

bool SupplyKeeper::CheckEnoughMoney(const ItemSupplyProperties& item) const {
    int price = item.Cost - item.CostDiscount;
    switch (item.TypeCurrency) {
        case ItemSupplyTypeCurrency::Gold: return Save().Gold() >= price;
        case ItemSupplyTypeCurrency::Crystal: return Save().Crystal() >= price;
        case ItemSupplyTypeCurrency::GoldAds: return true;
    }
    return false;
}

void SupplyKeeper::SelectItemSupplyInHome() {
    Static::flags.itemNameSupplyInHomeSale = 0;
    Static::flags.itemNameSupplyInHome = ITEM_NAME::NONE_ITEM;
    indexItemSupplySlect = -1;
    for (size_t index = 0; index < mListItemSupplyProperties.size(); ++index) {
        const ItemSupplyProperties& item = mListItemSupplyProperties[index];
        if (item.Cost <= 0 || !item.IsActive || !CheckEnoughMoney(item)) continue;
        if (item.TypeCurrency == ItemSupplyTypeCurrency::GoldAds && !upcall::isAdNetworkAvailable()) continue;
        float percent = static_cast<float>(item.CostDiscount) * 100 / static_cast<float>(item.Cost);
        if (percent <= static_cast<float>(Static::flags.itemNameSupplyInHomeSale)) continue;
        Static::flags.itemNameSupplyInHomeSale = static_cast<int>(percent);
        Static::flags.itemNameSupplyInHome = item.itemName;
        indexItemSupplySlect = static_cast<int>(index);
    }
    if (indexItemSupplySlect >= 0) return;
    auto affordable = std::ranges::find_if(mListItemSupplyProperties, [this](const ItemSupplyProperties& item) {
        return item.IsActive && CheckEnoughMoney(item);
    });
    if (affordable == mListItemSupplyProperties.end()) return;
    Static::flags.itemNameSupplyInHome = affordable->itemName;
    indexItemSupplySlect = static_cast<int>(affordable - mListItemSupplyProperties.begin());
}
