#include "game/screens/shop/shop_screen.h"

#include "game/core/event_dispatcher.h"
#include "game/data/config/rows.h"
#include "game/data/game_data.h"
#include "game/data/save/supply_keeper.h"
#include "game/data/static.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/screens/shop/supply_popups.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/session/shop/offers.h"
#include "game/ui/popup_not_enought.h"
#include "game/ui/screen_preview.h"
#include "game/ui/ui_tweens.h"
#include "platform/ui/fading_group.h"
#include "platform/ui/layout.h"

namespace {

constexpr int supplySlots = 9;
constexpr float turnInterval = 0.04f;   // s

using Collector = AnalyticDataCollector;

}   // namespace

void ShopCrystalSupplyController::Open(ShopPage page) {
    if (!IsOpen()) UINavigatorController::Instance()->SwitchTab(TAB_TYPE::TAB_SHOP);
    if (IsOpen()) Instance()->SetActiveTab(page);
}

void ShopCrystalSupplyController::OfferPacks(ItemSupplyTypeCurrency lacking) {
    bool isGold = lacking == ItemSupplyTypeCurrency::Gold;
    PopupNotEnought::Offer(isGold ? "txt_tooltip_not_enought_gold" : "txt_tooltip_not_enought_crystal", "btn_gotoshop",
                           [] { Open(ShopPage::Packs); });
}

void ShopCrystalSupplyController::OnCreate() {
    TabScreen::OnCreate();
    for (const ItemCrystalsPacksData& pack : ItemCrystalsPacksData::All()) {
        Node* card = pack.typeCrystalsPacks == TypeCrystalsPacks::Crystal
                         ? Instantiate("UI/Shop/CrystalCard", crystalGrid)
                         : Instantiate("UI/Shop/SmallPack", packGrid);
        card->name = pack.mProductId;
        packCards.push_back(card->Get<PackCard>());
        packCards.back()->Show(pack);
    }
    for (int slot = 0; slot < supplySlots; ++slot)
        supplyCards.push_back(Instantiate("UI/Shop/SupplyCard", supplyGrid)->Get<SupplyCard>());
}

void ShopCrystalSupplyController::OnEnable() {
    Collector::EnterShop();
    AnalyticsManager::EnterShop(Collector::GetTabDirectpoint(Collector::lastTab));
    SupplyKeeper::Instance().LoadContent();
    UpdatePacks(true);
    UpdateSupplies();
    SetActiveTab(ShopPage::Packs);
}

void ShopCrystalSupplyController::OnDisable() {
    TabScreen::OnDisable();
    Collector::ExitShop();
    AnalyticsManager::ExitShop();
}

void ShopCrystalSupplyController::SetActiveTab(ShopPage page) {
    bool isPacks = page == ShopPage::Packs;
    btnCrystalPack->Set(isPacks);
    btnSupplyPack->Set(!isPacks);
    packList->GetNode()->SetActive(isPacks);
    supplyPage->SetActive(!isPacks);
    PostEvent(EventID::NOTI_HIDE_TOOL_TIP);
    if (isPacks) packList->ScrollTo(0, ScrollView::ScrollMode::Instant);
    else if (std::ranges::any_of(SupplyShop::Slots(), SupplyShop::IsForVideo)) AnalyticsManager::SupplyShopShowAds();

    FadeInGroup((isPacks ? packList->Content() : supplyPage)->Get<FadingGroup>());
}

// Clocks, balances and the stock all change while the screen is open, so it is simply redrawn every frame.
void ShopCrystalSupplyController::Update() {
    if (SupplyShop::Update() == SupplyShop::Change::Stock) ShowNewStock();
    UpdatePacks(false);
    UpdateSupplies();
    FollowHomeButtons();
}

// The packs

void ShopCrystalSupplyController::UpdatePacks(bool isForced) {
    const ItemCrystalsPacksData* best = Offers::SelectPackBig();
    featured->GetNode()->SetActive(best);
    if (best && (isForced || best != featured->Pack())) featured->Show(*best);
    for (PackCard* card : packCards) {
        const ItemCrystalsPacksData& pack = *card->Pack();
        bool wasShown = card->GetNode()->IsActive();
        card->GetNode()->SetActive(&pack != best && Offers::IsOnSale(pack));
        if (card->GetNode()->IsActive() && (isForced || !wasShown)) card->Show(pack);
    }
}

// The home screen's two offer buttons lead straight to their purchase.
void ShopCrystalSupplyController::FollowHomeButtons() {
    if (std::exchange(Static::flags.packInHomeclicked, false)) {
        int level = Save().GetLevelMaxCurrent(false);
        auto found = std::ranges::find_if(packCards, [level](const PackCard* card) {
            return card->Pack()->typeCrystalsPacks == Static::flags.typePackInHome && level < card->Pack()->level_max;
        });
        if (found != packCards.end()) (*found)->Confirm();
    }
    if (std::exchange(Static::flags.supplyShopInHomeclicked, false)) {
        ShowSupplies();
        if (auto* card = RowAt(supplyCards, SupplyKeeper::Instance().indexItemSupplySlect))
            (*card)->ItemSupplyOnClick();
    }
}

// The supply shop

void ShopCrystalSupplyController::UpdateSupplies() {
    for (int slot = 0; SupplyCard * card : supplyCards) card->Show(slot++);
    restockTime->text = Static::FormatTimeLong(Save().GetTimeRemainSupplyShopReset());
    btResetSupplyShop->SetActive(SupplyShop::CanReset());
    resetPrice->Show(ItemSupplyTypeCurrency::Crystal, SupplyShop::ResetPrice());
}

void ShopCrystalSupplyController::ResetSupplyShopOnClick() { PopupConfirmResetSupplyShop::OpenPopup(); }

void ShopCrystalSupplyController::ShowNewStock() {
    for (float delay = 0; SupplyCard * card : supplyCards) card->TurnOver(delay += turnInterval);
}

COMPONENT(ShopCrystalSupplyController)

static const Node* PreviewShop(ShopPage page) {
    Save().GetStarterPackTime(true);
    ShopCrystalSupplyController::Open(page);
    return ShopCrystalSupplyController::Instance()->GetNode();
}

static const Node* PreviewSmallPacks() {
    Save().CreateSubscriptionPackPurchaseTime();
    Save().CreateBravePackTime();
    Save().CreateSurvivalKitPackTime();
    Save().CreateEnhancementPackTime();
    Save().CreateEvolveEpicShipPackTime();
    const Node* shop = PreviewShop(ShopPage::Packs);
    shop->Get<Layout>()->UpdateLayout();
    shop->GetInChildren<ScrollView>()->ScrollTo(1100, ScrollView::ScrollMode::Instant);
    return shop;
}

static const Node* PreviewSupplies() {
    const Node* shop = PreviewShop(ShopPage::Supplies);
    for (size_t slot : {5, 7}) SupplyKeeper::Instance().mListItemSupplyProperties[slot].IsActive = false;
    return shop;
}

SCREEN_PREVIEW(
        .name = "shop_packs", .open = [] { return PreviewShop(ShopPage::Packs); })
SCREEN_PREVIEW(.name = "shop_small_packs", .open = PreviewSmallPacks)
SCREEN_PREVIEW(.name = "shop_supplies", .open = PreviewSupplies)
