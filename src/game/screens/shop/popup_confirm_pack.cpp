#include "game/screens/shop/popup_confirm_pack.h"

#include "game/core/format_text.h"
#include "game/data/game_data.h"
#include "game/screens/rewards/popup_rewards_received.h"
#include "game/screens/rewards/reward_cell.h"
#include "game/session/shop/offers.h"
#include "game/session/shop/trading_license.h"
#include "game/ui/screen_preview.h"

void PopupConfirmPack::Open(const ItemCrystalsPacksData& pack) {
    Close();
    PopupConfirmPack* popup = OpenPopup();
    popup->ShowPack(pack);
}

void PopupConfirmPack::ShowPack(const ItemCrystalsPacksData& pack) {
    card = pack.typeCrystalsPacks == TypeCrystalsPacks::Crystal ? crystalCard : packCard;
    card->GetNode()->SetActive(true);
    card->Show(pack);

    bonus->GetNode()->SetActive(pack.salePercent > 0);
    bonus->text = FormatText(
        "{0}(+{1})", {static_cast<int>(pack.Contents().front().sumReward) - pack.salePercent, pack.salePercent});
    dailyGoods->SetActive(pack.typeCrystalsPacks == TypeCrystalsPacks::SubscriptionPack);
    if (dailyGoods->IsActive()) RewardCell::Fill(*dailyCells, TradingLicense::GoodsFor(1));
}

void PopupConfirmPack::Update() {
    if (card && !buyButton->IsBusy() && !Offers::IsOnSale(*card->Pack())) Close();
}

void PopupConfirmPack::Buy() {
    auto purchased = [](const std::vector<UIReward>& goods) {
        Close();
        PopupRewardsReceived::Open(goods);
    };
    buyButton->SetBusy(true);
    if (!card->Pack()->Buy({this, purchased, [](PurchaseFailureReason) { Close(); }})) buyButton->SetBusy(false);
}

COMPONENT(PopupConfirmPack)

static const Node* PreviewPack(const char* productId) {
    PopupConfirmPack::Open(*ItemCrystalsPacksData::Find(productId));
    return PopupConfirmPack::Instance()->GetNode();
}

SCREEN_PREVIEW(
        .name = "buy_pack", .open = [] { return PreviewPack("reinforcement_pack_10"); })
SCREEN_PREVIEW(
        .name = "buy_evolve_pack", .prepare = [] { Save().CreateEvolveRareShipPackTime(); },
        .open = [] { return PreviewPack("rare_evolve_pack_10"); })
SCREEN_PREVIEW(
        .name = "buy_license", .open = [] { return PreviewPack("trading_license_7"); })
SCREEN_PREVIEW(
        .name = "buy_crystals", .open = [] { return PreviewPack("crystal_medium_dailybonus_10"); })
