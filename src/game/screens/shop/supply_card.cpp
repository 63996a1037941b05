#include "game/screens/shop/supply_card.h"

#include "game/core/ui_localization.h"
#include "game/data/config/rows.h"
#include "game/data/game_data.h"
#include "game/data/save/supply_keeper.h"
#include "game/data/static.h"
#include "game/screens/shop/shop_screen.h"
#include "game/screens/shop/supply_popups.h"
#include "game/services/monetization/ads_manager.h"
#include "game/ui/ui_tweens.h"
#include "platform/ui/button.h"

namespace {

constexpr Color priceColor{0.96f, 0.97f, 1}, tooDearColor{1, 0, 0};
constexpr float soldOutAlpha = 0.25f;
constexpr float turnTime = 0.25f;   // s

bool IsAvailable(const SupplyShop::Slot& slot) {
    return slot.IsActive && (!SupplyShop::IsForVideo(slot) || AdsManager::IsNetworkAvailable());
}

// Why a slot can't be bought.
std::string StatusOf(const SupplyShop::Slot& slot) {
    if (!SupplyShop::IsForVideo(slot)) return UILocalization::GetLocalizedValue("txt_sold_out");
    if (slot.IsActive) return UILocalization::GetLocalizedValue("btn_ads_noconnection");
    return Static::FormatTime(std::max(Save().GetTimeRemainAdsSupplyShopReset(), 0));
}

}   // namespace

void SupplyView::Show(const SupplyShop::Slot& slot) {
    cell->Show(SupplyShop::GoodsOf(slot));
    if (slot.timeBuff > 0) cell->SetAmountText(Static::FormatTime(slot.timeBuff * 3600));
    price->Show(slot.TypeCurrency, SupplyShop::PriceOf(slot), slot.Cost);
    bool hasDiscount = slot.IsActive && slot.CostDiscount > 0 && slot.Cost > 0 && !SupplyShop::IsForVideo(slot);
    discount->GetNode()->Parent()->SetActive(hasDiscount);
    if (hasDiscount) discount->text = FormatText("-{0}%", {int64_t{slot.CostDiscount} * 100 / slot.Cost});
}

void SupplyCard::Start() {
    GetNode()->Get<Button>()->onHold = [this](bool isHeld) {
        if (isHeld) view->Cell().ShowTooltip();
    };
}

void SupplyCard::Show(int slotIndex) {
    index = slotIndex;
    const SupplyShop::Slot* slot = RowAt(SupplyShop::Slots(), index);
    GetNode()->SetActive(slot);
    if (!slot) return;
    view->Show(*slot);
    view->Price().SetColor(SupplyKeeper::Instance().CheckEnoughMoney(*slot) ? priceColor : tooDearColor);

    bool isAvailable = IsAvailable(*slot);
    background->SetPicture(isAvailable ? "Menu/Parts/panel" : "Menu/Parts/well");
    goods->alpha = isAvailable ? 1 : soldOutAlpha;
    priceTag->SetActive(isAvailable);
    videoMark->SetActive(!isAvailable && SupplyShop::IsForVideo(*slot));
    status->text = isAvailable ? "" : StatusOf(*slot);
}

void SupplyCard::TurnOver(float delay) { Pop(GetNode(), Vec2{0, 1}, turnTime, {.delay = delay}); }

void SupplyCard::ItemSupplyOnClick() {
    const SupplyShop::Slot* slot = RowAt(SupplyShop::Slots(), index);
    if (!slot || !IsAvailable(*slot)) return;
    if (SupplyKeeper::Instance().CheckEnoughMoney(*slot)) PopupConfirmSupplyItem::Open(index);
    else ShopCrystalSupplyController::OfferPacks(slot->TypeCurrency);
}

COMPONENT(SupplyView)
COMPONENT(SupplyCard)
