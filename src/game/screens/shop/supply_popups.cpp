#include "game/screens/shop/supply_popups.h"

#include "game/core/ui_localization.h"
#include "game/data/game_data.h"
#include "game/data/save/supply_keeper.h"
#include "game/data/static.h"
#include "game/screens/hangar/craft.h"
#include "game/screens/rewards/popup_rewards_received.h"
#include "game/screens/shop/shop_screen.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/monetization/ads_manager.h"
#include "game/ui/create_toast_message.h"
#include "game/ui/screen_preview.h"

namespace {

void ShowOutcome(const std::optional<UIReward>& goods) {
    if (goods) PopupRewardsReceived::Open({*goods});
    else CreateToastMessage::Instance().ShowMessage("txt_supply_changed", 2.5f);
}

void ShowNewStock() {
    if (ShopCrystalSupplyController::IsOpen()) ShopCrystalSupplyController::Instance()->ShowNewStock();
}

}   // namespace

// Buying a slot

void PopupConfirmSupplyItem::Open(int slotIndex) {
    PopupConfirmSupplyItem* popup = OpenPopup();
    popup->index = slotIndex;
    const SupplyShop::Slot& slot = popup->shown = SupplyShop::Slots().at(static_cast<size_t>(slotIndex));
    popup->view->Show(slot);
    popup->buyLabel->GetNode()->SetActive(!SupplyShop::IsForVideo(slot));
    popup->description->text = UILocalization::GetLocalizedValue(Static::GetTooltipTextby(slot.itemName));
    int count = Save().GetNumberItemRemainSupplyShop(slot.itemName);
    popup->held->text = FormatText("{0}  {1:N0}", {UILocalization::GetLocalizedValue("txt_you_have"), count});
    if (Craft::IsSpare(slot.itemName))
        popup->held->text += "  ·  " + UILocalization::GetLocalizedValue("txt_tooltip_max_evolve");
}

void PopupConfirmSupplyItem::ConfirmItemSupply() {
    Close();
    if (!SupplyShop::IsForVideo(shown)) return ShowOutcome(SupplyShop::Buy(index, shown));
    AnalyticsManager::SupplyShopShowAdsClick();
    AdsManager::ShowRewardVideoAds([index = index, shown = shown](bool watched) {
        if (watched) ShowOutcome(SupplyShop::ClaimForVideo(index, shown));
    });
}

// Renewing the stock

void PopupConfirmResetSupplyShop::Update() {
    message->text = UILocalization::GetLocalizedValue("txt_desc_supply_confirmation", SupplyShop::ResetPrice(),
                                                      SupplyShop::ResetsToday(), SupplyShop::resetsPerDay);
    price->Show(ItemSupplyTypeCurrency::Crystal, SupplyShop::ResetPrice());
    videoButton->SetInteractable(AdsManager::IsNetworkAvailable());
}

void PopupConfirmResetSupplyShop::ResetSupplyShopByCrystal() {
    Close();
    AnalyticsManager::ResetSupplyShopOnClick();
    if (SupplyShop::ResetForCrystals()) ShowNewStock();
    else ShopCrystalSupplyController::OfferPacks(ItemSupplyTypeCurrency::Crystal);
}

void PopupConfirmResetSupplyShop::ResetSupplyShopByAds() {
    Close();
    AnalyticsManager::ResetSupplyShopOnClick();
    AdsManager::ShowRewardVideoAds([](bool watched) {
        if (watched && SupplyShop::ResetForVideo()) ShowNewStock();
    });
}

COMPONENT(PopupConfirmSupplyItem)
COMPONENT(PopupConfirmResetSupplyShop)

static const Node* PreviewSupplyItem() {
    SupplyKeeper::Instance().LoadContent();
    SupplyKeeper::Instance().mListItemSupplyProperties[0].CostDiscount = 360;
    PopupConfirmSupplyItem::Open(0);
    return PopupConfirmSupplyItem::Instance()->GetNode();
}

static const Node* PreviewSparePiece() {
    while (!Craft::Ship(0).IsLastForm()) Save().EvolveShip(0);
    SupplyKeeper::Instance().LoadContent();
    SupplyKeeper::Instance().mListItemSupplyProperties[0].itemName = ITEM_NAME::VALIANT_PIECES;
    PopupConfirmSupplyItem::Open(0);
    return PopupConfirmSupplyItem::Instance()->GetNode();
}

SCREEN_PREVIEW(.name = "buy_supply", .open = PreviewSupplyItem)
SCREEN_PREVIEW(.name = "buy_spare_piece", .open = PreviewSparePiece)
SCREEN_PREVIEW(.name = "renew_supplies", .open = PreviewPopup<PopupConfirmResetSupplyShop>)
