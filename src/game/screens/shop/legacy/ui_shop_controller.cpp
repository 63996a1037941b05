#include "game/screens/shop/legacy/ui_shop_controller.h"

#include "game/core/ui_localization.h"
#include "game/data/game_data.h"
#include "game/screens/rewards/reward_cell.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/monetization/purchaser.h"
#include "game/session/random_reward.h"
#include "game/session/ui_player_infor.h"
#include "game/ui/create_toast_message.h"
#include "game/ui/screen_preview.h"

namespace {

IAPConfig& Catalogue() { return UIConfig::Instance().GetIAPConfig(); }
const std::vector<BoosterConfig>& Boosters() { return UIConfig::Instance().GetBoostConfig().GetListBooster(); }

Text& PriceOf(const Node& row) { return *row.Child("Buy/Text")->Get<Text>(); }

Node& AddRow(Node& list, const UIReward& reward, const std::string& name, std::function<void()> buy) {
    Node* row = Instantiate("UI/Shop/Old/Row", &list);
    row->GetInChildren<RewardCell>()->Show(reward);
    row->Child("Name")->Get<Text>()->text = name;
    row->Child("Buy")->Get<Button>()->onTap = std::move(buy);
    return *row;
}

}   // namespace

// Marks a row of the old shop with its index in the catalogue.
class ItemIAP : public Component {
public:
    int idItem = 0;
    PROPERTIES(Component, idItem)
};
COMPONENT(ItemIAP)

void UIShopController::OnCreate() {
    TabScreen::OnCreate();
    for (int row = 0; const ProductConfig& product : Catalogue().GetListProduct()) {
        Node& added = AddRow(*listViewCrystal, product.listReward.front(), product.nameProduct,
                             [this, row] { ItemIap_OnClick(row); });
        added.Add<ItemIAP>()->idItem = row++;
    }
    for (int row = 0; const BoosterConfig& booster : Boosters()) {
        Node& added =
            AddRow(*listViewBooster, {ItemOf(booster.type), 1}, UILocalization::GetLocalizedValue(booster.name),
                   [this, row = row++] { BuyBoost_OnClick(row); });
        PriceOf(added).text = FormatAmount(booster.price);
    }
    ShowTab(true);
}

void UIShopController::OnEnable() {
    UpdateUI();
    AnalyticDataCollector::EnterShop();
    AnalyticsManager::EnterShop(AnalyticDataCollector::GetTabDirectpoint(AnalyticDataCollector::lastTab));
}

void UIShopController::OnDisable() {
    TabScreen::OnDisable();
    AnalyticDataCollector::ExitShop();
    AnalyticsManager::ExitShop();
}

void UIShopController::ShowTab(bool isProducts) {
    listViewCrystal->SetActive(isProducts);
    listViewBooster->SetActive(!isProducts);
}

void UIShopController::UpdateUI() {
    for (int index = 0; const Node* row = listViewCrystal->Child(index); ++index) {
        std::string productId = Catalogue().GetKeyProduct(row->Get<ItemIAP>()->idItem);
        bool isOnSale = Save().CheckExpiredPack(productId);
        row->Child("Buy")->Get<Button>()->SetInteractable(isOnSale);
        PriceOf(*row).text = isOnSale ? Purchaser::ListPrice(productId) : "Activated";
    }
}

void UIShopController::ItemIap_OnClick(int row) {
    Purchaser::Instance().BuyProductID(
        Catalogue().GetKeyProduct(row),
        {this, [this](const std::vector<UIReward>&) { UpdateUI(); }, [](PurchaseFailureReason) {}});
}

void UIShopController::BuyBoost_OnClick(int row) {
    const BoosterConfig& booster = Boosters().at(static_cast<size_t>(row));
    if (static_cast<float>(Save().Gold()) < booster.price)
        return CreateToastMessage::Instance().ShowMessage("txt_tooltip_not_enought_gold", 2);
    UIPlayerInfor::Instance()->AddGold(-booster.price);
    UIPlayerInfor::Instance()->AddReward(ItemOf(booster.type), 1);
}

COMPONENT(UIShopController)

SCREEN_PREVIEW(.name = "old_shop", .open = PreviewPopup<UIShopController>)
