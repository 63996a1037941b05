#include "game/session/shop/packs.h"

#include "game/data/config/rows.h"
#include "game/data/config/ui_config.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/services/upcalls.h"
#include "game/session/shop/grant.h"
#include "game/session/shop/offers.h"
#include "game/session/shop/purchase_bonus_damage.h"
#include "game/session/shop/trading_license.h"
#include "game/session/ui_player_infor.h"
#include "platform/io/content.h"

namespace {

constexpr const char* compensatedProduct = "rare_evolve_pack_10";
constexpr const char* compensatedMark = "Compensated_rare_evolve_pack_10";
// Earlier versions take this one for the same, but already set it at the purchase, without giving anything.
constexpr const char* earlierMark = "AddPurchaseFoUserError3_rare_evolve_pack_10";

struct PackTable {
    std::vector<ItemCrystalsPacksData> packs;
    RECORD(packs)
};

const IAPConfig& Catalogue() { return UIConfig::Instance().GetIAPConfig(); }
const UpgradeConfig& Ships() { return UIConfig::Instance().GetUpgradeConfig(); }

std::vector<UIReward> WithItem(std::vector<UIReward> rewards, ITEM_NAME item) {
    for (UIReward& reward : rewards) reward.itemReward = item;
    return rewards;
}

// `payload` names the pieces that an evolve pack showed when it was bought; its offer may have ended since.
std::vector<UIReward> GrantPurchase(const std::string& productId, const std::string& payload) {
    std::vector<UIReward> goods = Catalogue().GetListRewardItem(productId);
    for (int id = 0; id < Ships().GetSumShip(); ++id) {
        ITEM_NAME piece = Ships().GetShipConfig(id)->itemNamePieceForUpgrade;
        if (EnumName(piece) == payload) goods = WithItem(goods, piece);
    }

    UIPlayerInfor::Instance()->AddTotalPayment(productId);
    for (const UIReward& reward : goods) Grant(reward, Earn_gold::purchase, Earn_crystal::purchase);
    if (const ItemCrystalsPacksData* pack = ItemCrystalsPacksData::Find(productId)) {
        if (pack->typeCrystalsPacks == TypeCrystalsPacks::SubscriptionPack)
            std::ranges::copy(TradingLicense::Start(), std::back_inserter(goods));
        Offers::MarkBought(pack->typeCrystalsPacks);
    }
    Save().CountPurchasedIAP();
    const ProductConfig* product = Catalogue().GetProductConfig(productId);
    PurchaseBonusDamage::Instance().AddStackByPurchase(product ? static_cast<int>(product->price + 0.1f) : 1);
    return goods;
}

}   // namespace

BIND_UPCALL(grantPurchase, GrantPurchase)

const std::vector<ItemCrystalsPacksData>& ItemCrystalsPacksData::All() {
    static const PackTable table = [] {
        PackTable loaded;
        LoadContent("Data/packs", loaded);
        return loaded;
    }();
    return table.packs;
}

const ItemCrystalsPacksData* ItemCrystalsPacksData::Find(std::string_view productId) {
    return FindRow(All(), &ItemCrystalsPacksData::mProductId, productId);
}

bool ItemCrystalsPacksData::IsEvolvePack() const {
    return typeCrystalsPacks == TypeCrystalsPacks::EvolvePackRareShip ||
           typeCrystalsPacks == TypeCrystalsPacks::EvolvePackEpicShip;
}

bool ItemCrystalsPacksData::IsRunningLicense() const {
    return typeCrystalsPacks == TypeCrystalsPacks::SubscriptionPack && !Save().IsActiveSubscription();
}

bool ItemCrystalsPacksData::CanEvolve(int shipId) const {
    const UpgradeShip* ship = Ships().GetShipConfig(shipId);
    const bool isEpic = Static::GetRarityShipById(shipId) == SHIP_RARITY::EPIC;
    return IsEvolvePack() && ship && isEpic == (typeCrystalsPacks == TypeCrystalsPacks::EvolvePackEpicShip) &&
           Save().GetShipEvolve(shipId) < ship->max_evolve;
}

int ItemCrystalsPacksData::ShipId() const {
    for (int id : {Offers::BoundShip(typeCrystalsPacks), Save().CurrentSelectedShipId()}) {
        if (CanEvolve(id)) return id;
    }
    for (int id = 0; id < Ships().GetSumShip(); ++id) {
        if (CanEvolve(id)) return id;
    }
    return -1;
}

std::string ItemCrystalsPacksData::DescriptionKey() const {
    if (!IsEvolvePack()) return description;
    return Static::GetTooltipTextby(Contents().front().itemReward);
}

std::vector<UIReward> ItemCrystalsPacksData::Contents() const {
    std::vector<UIReward> rewards = Catalogue().GetListRewardItem(mProductId);
    const UpgradeShip* ship = Ships().GetShipConfig(ShipId());
    return ship ? WithItem(rewards, ship->itemNamePieceForUpgrade) : rewards;
}

bool ItemCrystalsPacksData::Buy(PurchaseListener listener) const {
    const UpgradeShip* ship = Ships().GetShipConfig(ShipId());
    std::string payload(ship ? EnumName(ship->itemNamePieceForUpgrade) : "");
    return Purchaser::Instance().BuyProductID(mProductId, std::move(listener), payload);
}

// The marks are part of the save, so they are written and backed up with the goods. The oldest versions had theirs in the
// user data, and did give the goods.
std::vector<UIReward> GrantPurchaseCompensation() {
    const int purchases = Save().GetProductPurchaseTimes(compensatedProduct);
    if (purchases == 0 || !Save().IsFirstTimeProgression(compensatedMark)) return {};
    for (const char* mark : {compensatedMark, earlierMark}) Save().SetFirstTimeProgression(mark);
    Save().SaveSoon();
    if (GameData::Instance()->GetNodeIntValue(earlierMark, 0) != 0) return {};
    std::vector<UIReward> goods = ItemCrystalsPacksData::Find(compensatedProduct)->Contents();
    for (UIReward& reward : goods) {
        reward.sumReward *= static_cast<float>(purchases);
        Grant(reward);
    }
    return goods;
}
