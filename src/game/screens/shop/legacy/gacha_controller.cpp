/*
 * Runs the old loot tab, where a box is opened for crystals or for a watched ad. Both ways meet in
 * Deliver, which draws the rewards, grants them and then shows them in a popup whose callback
 * leads back to OpenLootBox. The open button follows the crystal balance through an event.
 */
#include "game/screens/shop/legacy/gacha_controller.h"

#include "game/core/event_dispatcher.h"
#include "game/data/game_data.h"
#include "game/screens/shop/popup_open_box.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/monetization/ads_manager.h"
#include "game/session/shop/loot_boxes.h"
#include "game/session/ui_player_infor.h"
#include "game/ui/screen_preview.h"
#include "platform/base/random.h"

namespace {

constexpr int crystalCost = 5;
// Epic gets the rest: 100 - 60 - 30 = 10 percent.
constexpr int commonPercent = 60, rarePercent = 30;

bool CanPay() { return Save().Crystal() >= crystalCost; }

UIReward DrawOne() {
    const LootBoxConfig& config = UIConfig::Instance().GetLootBoxConfig();
    // Indexed by rarity below, so the order must match ITEM_TYPE.
    const std::vector<UIReward>* lists[] = {&config.GetLootBoxCommon(), &config.GetLootBoxRare(),
                                            &config.GetLootBoxEpic()};
    ITEM_TYPE rarity = LootBox::RarityOfRoll(Random::gameplay.Int(0, 100));
    UIReward reward = Random::gameplay.Pick(*lists[static_cast<size_t>(rarity)]);
    // Changes only the drawn copy; the entry in the config keeps its own type.
    reward.itemType = rarity;
    return reward;
}

}   // namespace

void GachaController::OnEnable() {
    AnalyticDataCollector::EnterGacha();
    AnalyticsManager::GachaEnter();
}

void GachaController::OnDisable() {
    TabScreen::OnDisable();
    AnalyticDataCollector::ExitGacha();
    // nextTab must already name the tab being opened when this one is disabled.
    AnalyticsManager::GachaExit(AnalyticDataCollector::GetTabDirectpoint(AnalyticDataCollector::nextTab));
}

ITEM_TYPE LootBox::RarityOfRoll(int roll) {
    // Rolls 0 to 59 are common, 60 to 89 rare and 90 to 99 epic.
    return roll < commonPercent                 ? ITEM_TYPE::COMMON
           : roll < commonPercent + rarePercent ? ITEM_TYPE::RARE
                                                : ITEM_TYPE::EPIC;
}

void LootBox::Start() {
    RegisterListener(*this, EventID::UpdateGoldAndRuby, &LootBox::UpdateUI);
    price->Show(ItemSupplyTypeCurrency::Crystal, crystalCost);
    // The event only reports later changes, so the first state is set by hand.
    UpdateUI();
}

void LootBox::UpdateUI() { btnOpen->SetInteractable(CanPay()); }

void LootBox::OpenLootBox() {
    // The popup's callback gets here without the button, so the balance is tested again and not
    // left to the button's state.
    if (PopupOpenBox::IsOpen() || !CanPay()) return;
    UIPlayerInfor::Instance()->AddCrystal(-crystalCost);
    AnalyticDataCollector::OpenlootBox(crystalCost, 1, false, false);
    Deliver();
}

void LootBox::WatchAds_OnClick() {
    AdsManager::ShowRewardVideoAds([self = Ref(this)](bool watched) {
        // The ad ends later, when the box may be gone. An ad that wasn't watched to the end gives
        // nothing.
        if (!self || !watched) return;
        self->Deliver();
        AnalyticsManager::ShowAdsGachaClickComplete();
    });
}

void LootBox::Deliver() {
    std::vector<UIReward> rewards(LootBoxes::rewardsPerBox);
    std::ranges::generate(rewards, DrawOne);
    // Granted before the popup opens, so receiving the goods doesn't depend on what happens in it.
    LootBoxes::GrantDrawn(rewards);
    PopupOpenBox::Open(rewards, BOX_TYPE::CLASSIC_BOX, [this](int) { OpenLootBox(); });
}

COMPONENT(GachaController)
COMPONENT(LootBox)

static const Node* PreviewOldBox() {
    const Node* screen = PreviewPopup<GachaController>();
    screen->GetInChildren<LootBox>()->ShowDetail_OnClick();
    return screen;
}

SCREEN_PREVIEW(.name = "old_loot_box", .open = PreviewOldBox)
