#include "game/data/save/supply_keeper.h"

#include "game/data/config/ui_config.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/services/monetization/ads_manager.h"

namespace {

constexpr const char* file = "shop_data.txt";
constexpr size_t places = 9;
constexpr size_t advertisementPlace = 5;    // in the middle
constexpr int discounts[] = {20, 40, 60};   // %
constexpr size_t discounted = 2;            // places

using Offers = std::vector<ItemSupplyProperties>;

// Both include the last one.
struct Places {
    int first, last;
    int Draw() const { return Random::rules.Whole(first, last + 1); }
    int DrawOther(int than) const {
        int drawn = Draw();
        while (drawn == than) drawn = Draw();
        return drawn;
    }
};

// Which ship's pieces or drone's parts a group sells: two of the rare ones and an epic one.
void ChooseParts(Offers& offers, Places rarePlaces, Places epicPlaces) {
    const LootBoxConfig& loot = UIConfig::Instance().GetLootBoxConfig();
    const std::vector<UIReward>&rare = loot.GetLootBoxRare(), &epic = loot.GetLootBoxEpic();
    if (static_cast<int>(rare.size()) > rarePlaces.last) {
        int first = rarePlaces.Draw();
        int second = rarePlaces.DrawOther(first);
        offers[0].itemName = rare[static_cast<size_t>(first)].itemReward;
        offers[1].itemName = rare[static_cast<size_t>(second)].itemReward;
    }
    if (static_cast<int>(epic.size()) > epicPlaces.last) {
        offers[2].itemName = epic[static_cast<size_t>(epicPlaces.Draw())].itemReward;
    }
}

// What the shop surely has, and what it may have.
struct Assortment {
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
        if (offers.size() < 2 || Random::rules.Whole(0, 2) != 0) return;
        auto chosen = static_cast<size_t>(Random::rules.Whole(0, static_cast<int>(offers.size())));
        fixed.push_back(offers[chosen]);
        pool.push_back(offers[(chosen + 1) % offers.size()]);
    }

    void AddParts(Offers& offers, Places rarePlaces, Places epicPlaces) {
        if (offers.size() < 3) return;
        ChooseParts(offers, rarePlaces, epicPlaces);
        Places all{0, static_cast<int>(offers.size()) - 1};
        bool one = Random::rules.Whole(0, 2) == 1;
        int first = all.Draw();
        int second = one ? first : all.DrawOther(first);
        fixed.push_back(offers[static_cast<size_t>(first)]);
        if (!one) fixed.push_back(offers[static_cast<size_t>(second)]);
        for (int place = 0; place <= all.last; ++place) {
            if (place != first && place != second) pool.push_back(offers[static_cast<size_t>(place)]);
        }
    }
};

void PlaceAdvertisement(Offers& offers, bool waits) {
    auto found = std::ranges::find(offers, ItemSupplyTypeCurrency::GoldAds, &ItemSupplyProperties::TypeCurrency);
    if (found == offers.end() || offers.size() <= advertisementPlace) return;
    if (waits) found->IsActive = false;
    std::swap(*found, offers[advertisementPlace]);
}

void Discount(Offers& offers) {
    std::vector<ItemSupplyProperties*> candidates;
    for (ItemSupplyProperties& offer : offers) {
        bool advertised =
            offer.itemSupplyType == ItemSupplyType::GoldAds && offer.TypeCurrency != ItemSupplyTypeCurrency::Gold;
        if (offer.itemSupplyType != ItemSupplyType::PilotTrainingCard && !advertised) candidates.push_back(&offer);
    }
    Static::Shuffle(candidates);
    candidates.resize(std::min(candidates.size(), discounted));
    for (ItemSupplyProperties* offer : candidates) {
        offer->CostDiscount += (offer->Cost - offer->CostDiscount) * Random::rules.Pick(discounts) / 100;
    }
}

DataKeeper& Player() { return *GameData::Instance()->dataKeeper(); }

}   // namespace

SupplyKeeper& SupplyKeeper::Instance() {
    static SupplyKeeper instance;
    return instance;
}

void SupplyKeeper::LoadContent() {
    const UnlockProgConfig& unlocks = UIConfig::Instance().GetUnlockConfig();
    int level = Player().GetCurrentLevelUnlockProgression();
    if (!unlocks.CheckAbleUnlockProgression(UNLOCK_PROGRESS::UNLOCK_SHOP, level)) return;
    if (!mIsContentLoaded) {
        mIsContentLoaded = true;
        if (Player().IsRefreshSupplyShop() || !LoadSupplyShop()) {
            CreateNewSupplyShop(false);
            SaveSupplyShopData();
        }
    }
    SelectItemSupplyInHome();
}

void SupplyKeeper::RefreshSupplyShopCreateNewData() {
    if (!Player().IsRefreshSupplyShop()) return;
    CreateNewSupplyShop(false);
    SaveSupplyShopData();
}

void SupplyKeeper::ResetSupplyShopByButton() {
    CreateNewSupplyShop(true);
    SaveSupplyShopData();
}

void SupplyKeeper::CreateNewSupplyShop(bool noChangeAds) {
    Assortment assortment;
    for (ItemSupplyShopConfig& group : UIConfig::Instance().GetSupplyShopConfig().GetItemSupplyShopConfig()) {
        assortment.Add(group);
    }
    Static::Shuffle(assortment.pool);
    mListItemSupplyProperties = std::move(assortment.fixed);
    for (ItemSupplyProperties& offer : assortment.pool) {
        if (mListItemSupplyProperties.size() < places) mListItemSupplyProperties.push_back(std::move(offer));
    }
    PlaceAdvertisement(mListItemSupplyProperties, noChangeAds && Player().GetTimeRemainAdsSupplyShopReset() >= 0);
    Discount(mListItemSupplyProperties);
    Player().CreateNewSupplyShopTime(noChangeAds);
    SelectItemSupplyInHome();
}

void SupplyKeeper::SaveSupplyShopData() const {
    SaveLoad::SaveText(Static::strPathSavedDataNew(), file, Static::Encrypt(WriteRecord(*this).Write()));
}

bool SupplyKeeper::LoadSupplyShop() {
    SupplyKeeper stored;
    bool read = SaveLoad::LoadPlayerText(file, [&](const std::string& text) {
        if (!ReadRecord(Json::Parse(text), stored, file)) throw DataFault("is no assortment");
    });
    if (!read || stored.mListItemSupplyProperties.empty()) return false;
    mListItemSupplyProperties = std::move(stored.mListItemSupplyProperties);
    return true;
}

bool SupplyKeeper::CheckEnoughMoney(const ItemSupplyProperties& item) const {
    int price = item.Cost - item.CostDiscount;
    switch (item.TypeCurrency) {
        case ItemSupplyTypeCurrency::Gold: return Player().Gold() >= price;
        case ItemSupplyTypeCurrency::Crystal: return Player().Crystal() >= price;
        case ItemSupplyTypeCurrency::GoldAds: return true;
    }
    return false;
}

void SupplyKeeper::SelectItemSupplyInHome() {
    Static::itemNameSupplyInHomeSale = 0;
    Static::itemNameSupplyInHome = ITEM_NAME::NONE_ITEM;
    indexItemSupplySlect = -1;
    for (size_t index = 0; index < mListItemSupplyProperties.size(); ++index) {
        const ItemSupplyProperties& item = mListItemSupplyProperties[index];
        if (item.Cost <= 0 || !item.IsActive || !CheckEnoughMoney(item)) continue;
        if (item.TypeCurrency == ItemSupplyTypeCurrency::GoldAds && !AdsManager::IsNetworkAvailable()) continue;
        float percent = static_cast<float>(item.CostDiscount) * 100 / static_cast<float>(item.Cost);
        if (percent <= static_cast<float>(Static::itemNameSupplyInHomeSale)) continue;
        Static::itemNameSupplyInHomeSale = static_cast<int>(percent);
        Static::itemNameSupplyInHome = item.itemName;
        indexItemSupplySlect = static_cast<int>(index);
    }
}
