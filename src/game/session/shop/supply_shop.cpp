#include "game/session/shop/supply_shop.h"

#include "game/data/config/rows.h"
#include "game/data/game_data.h"
#include "game/data/save/supply_keeper.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/session/shop/grant.h"
#include "game/session/ui_player_infor.h"

namespace {

using Slot = SupplyShop::Slot;
using Type = ItemSupplyType;

SupplyKeeper& Stock() { return SupplyKeeper::Instance(); }

bool StillHolds(int index, const Slot& shown) {
    const Slot* slot = RowAt(SupplyShop::Slots(), index);
    return slot && slot->IsActive && WriteRecord(*slot) == WriteRecord(shown);
}

UIReward Deliver(int index) {
    Slot& slot = Stock().mListItemSupplyProperties[static_cast<size_t>(index)];
    slot.IsActive = false;
    Grant(SupplyShop::GoodsOf(slot));
    Stock().SaveSupplyShopData();
    Stock().SelectItemSupplyInHome();
    return SupplyShop::GoodsOf(slot);
}

// The slot's name in analytics; empty if it has none.
std::string GetProductIdItemSupplyShop(const Slot& slot) {
    static const std::map<ITEM_NAME, std::string> boosters{
        {ITEM_NAME::DAMAGE_BOOST, "gun"}, {ITEM_NAME::SHIELD_BOOST, "shield"}, {ITEM_NAME::OVERLOAD_BOOST, "overload"}};
    std::string amount = std::to_string(slot.sumItem), item(EnumName(slot.itemName));
    std::ranges::transform(item, item.begin(), [](unsigned char letter) { return std::tolower(letter); });
    auto booster = boosters.find(slot.itemName);
    switch (slot.itemSupplyType) {
        case Type::BoostersX5: return booster == boosters.end() ? "" : booster->second + "_x3";
        case Type::BoostersX10: return booster == boosters.end() ? "" : booster->second + "_x5";
        case Type::Gold: return "gold_x" + amount + "item_" + item;
        case Type::ShipParts: return slot.sumItem == 1 || slot.sumItem == 2 ? "ship_part_x" + amount : "";
        case Type::PilotTrainingCard: return "trainingcard_x1";
        case Type::ClassicBox: return "classicbox_x" + amount;
        case Type::FreeRevive: return "freerevive_x" + amount;
        case Type::GoldAds: return "gold_ads";
        default: return "";
    }
}

void ReportPurchase(const Slot& slot) {
    static const std::map<Type, Spent_crystal> crystalPurposes{
        {Type::Gold, Spent_crystal::supplyshop_buy_gold},
        {Type::PilotTrainingCard, Spent_crystal::supplyshop_buy_training_card},
        {Type::ShipParts, Spent_crystal::supplyshop_buy_shippart}};
    static const std::map<Type, Spent_gold> goldPurposes{{Type::BoostersX5, Spent_gold::supplyshop_boosters},
                                                         {Type::BoostersX10, Spent_gold::supplyshop_boosters},
                                                         {Type::ClassicBox, Spent_gold::supplyshop_classic_box},
                                                         {Type::FreeRevive, Spent_gold::supplyshop_free_revive}};
    Type type = slot.itemSupplyType;
    int price = SupplyShop::PriceOf(slot);
    bool isForGold = slot.TypeCurrency == ItemSupplyTypeCurrency::Gold;
    if (isForGold && goldPurposes.contains(type)) AnalyticsManager::SpendGold(goldPurposes.at(type), price);
    if (!isForGold && crystalPurposes.contains(type)) AnalyticsManager::SpendCrystal(crystalPurposes.at(type), price);
    if (!isForGold && type == Type::Gold) AnalyticsManager::EarnGold(Earn_gold::supplyshop, slot.sumItem);
    AnalyticsManager::PurchaseSupplyShopSuccess(EnumName(slot.itemName), 1);
    if (std::string id = GetProductIdItemSupplyShop(slot); !id.empty())
        AnalyticsManager::SupplyShopPurchase(id, isForGold ? 0 : price, isForGold ? price : 0);
}

void Reset(int price) {
    Save().GetMaxResetSupplyShop(1);
    UIPlayerInfor::Instance()->AddCrystal(-price);
    Stock().ResetSupplyShopByButton();
    AnalyticsManager::ResetSupplyShopOnClickComplete();
}

}   // namespace

const std::vector<Slot>& SupplyShop::Slots() { return Stock().mListItemSupplyProperties; }

UIReward SupplyShop::GoodsOf(const Slot& slot) {
    return {slot.itemName, static_cast<float>(slot.itemSupplyType == Type::Buff ? slot.timeBuff : slot.sumItem)};
}

// Buying

std::optional<UIReward> SupplyShop::Buy(int index, const Slot& shown) {
    AnalyticsManager::PurchaseSupplyShop(EnumName(shown.itemName), 1);
    if (!StillHolds(index, shown) || IsForVideo(shown) || !Stock().CheckEnoughMoney(shown)) return {};
    if (shown.TypeCurrency == ItemSupplyTypeCurrency::Gold) UIPlayerInfor::Instance()->AddGold(-PriceOf(shown));
    else UIPlayerInfor::Instance()->AddCrystal(-PriceOf(shown));
    ReportPurchase(shown);
    return Deliver(index);
}

std::optional<UIReward> SupplyShop::ClaimForVideo(int index, const Slot& shown) {
    AnalyticsManager::ShowAdsSupplyShopClickComplete();
    if (!StillHolds(index, shown) || !IsForVideo(shown)) return {};
    if (shown.itemName == ITEM_NAME::GOLD_SMALL_AMOUNT)
        AnalyticsManager::EarnGold(Earn_gold::supplyshop_ads, shown.sumItem);
    return Deliver(index);
}

// Renewing

int SupplyShop::ResetsToday() {
    Save().CheckButtonResetSupplyShop();
    return Save().GetMaxResetSupplyShop(0);
}

bool SupplyShop::ResetForCrystals() {
    if (!CanReset() || Save().Crystal() < ResetPrice()) return false;
    Reset(ResetPrice());
    return true;
}

bool SupplyShop::ResetForVideo() {
    if (!CanReset()) return false;
    Reset(0);
    return true;
}

SupplyShop::Change SupplyShop::Update() {
    if (Save().IsRefreshSupplyShop()) {
        Stock().RefreshSupplyShopCreateNewData();
        return Change::Stock;
    }
    auto& slots = Stock().mListItemSupplyProperties;
    auto videoSlot = std::ranges::find_if(slots, IsForVideo);
    if (!Save().IsRefreshAdsSupplyShop() || videoSlot == slots.end()) return Change::None;
    videoSlot->IsActive = true;
    Save().CreateAdsSupplyShopTime();
    Stock().SaveSupplyShopData();
    return Change::VideoSlot;
}
