#include "game/screens/hangar/ui_upgrade_controller.h"

#include "game/data/game_data.h"
#include "game/screens/hangar/craft_page.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/session/ui_player_infor.h"
#include "game/ui/screen_preview.h"
#include "game/ui/ui_tweens.h"

void UIUpgradeController::OnEnable() {
    bool isAfterBattle = AnalyticDataCollector::lastTab == TAB_TYPE::TAB_UPGRADE;
    // After a battle, the button that led here has set the entry point.
    if (!isAfterBattle) AnalyticDataCollector::upgradeDirectPoint = DirectPoint::upgrade;
    AnalyticDataCollector::UpgradeEnter();
    AnalyticsManager::UpgradeEnter();
    if (isAfterBattle) AnalyticDataCollector::upgradeDirectPoint = DirectPoint::defeat_popup;
    for (CraftPage* page : GetNode()->GetAllInChildren<CraftPage>()) page->SelectFirst();
    ShowPage(std::exchange(UIPlayerInfor::Instance()->curTabUpgradeSwitch, TAB_UPGRADE_SWITCH::TAB_SHIP));
}

void UIUpgradeController::Start() {
    for (int index = 0; index < std::ssize(tabs); ++index) {
        tabs[index]->onChange = [this, index](bool) { ShowPage(TAB_UPGRADE_SWITCH{index}); };
    }
}

void UIUpgradeController::ShowPage(TAB_UPGRADE_SWITCH page) {
    size_t shown = static_cast<size_t>(page);
    for (size_t index = 0; index < pages.size(); ++index) {
        tabs[index]->Set(index == shown);
        pages[index]->GetNode()->SetActive(index == shown);
    }
    FadeInGroup(pages[shown]);
}

void UIUpgradeController::OnDisable() {
    TabScreen::OnDisable();
    AnalyticDataCollector::UpgradeExit();
    AnalyticsManager::UpgradeExit();
}

COMPONENT(UIUpgradeController)

static void StockHangar() {
    DataKeeper& keeper = Save();
    keeper.AddGold(48250);
    keeper.AddUnlockShip(1, SHIP_NAME::SPITFIRE);
    keeper.EvolveShip(1);
    for (int level = 1; level < 18; ++level) keeper.UpgradeShip(1);
    keeper.SetCurrentSelectedShipId(1);
    keeper.AddItem("SPITFIRE_PIECES", 34);
    keeper.UnlockDrone(DRONE_NAME::Falcon);
    keeper.AddItem("FALCON_PART", 15);
    keeper.EarnTrainingCard(7);
    keeper.OverloadLevelUp(0);
}

template <TAB_UPGRADE_SWITCH page, bool unfolded = false>
static const Node* PreviewHangar() {
    UIPlayerInfor::Instance()->curTabUpgradeSwitch = page;
    UINavigatorController::Instance()->SwitchTab(TAB_TYPE::TAB_UPGRADE);
    Node* hangar = UIUpgradeController::GetInstance()->GetNode();
    if (unfolded) hangar->GetInChildren<CraftPage>(Node::Filter::Active)->InfoOnClick();
    return hangar;
}

static void ReachTopLevel() {
    while (UIPlayerInfor::Instance()->CanUpgradeShip(0)) Save().UpgradeShip(0);
}

static void StockUnlock() { Save().AddItem("PROXIMO_PIECES", 10); }

using enum TAB_UPGRADE_SWITCH;
SCREEN_PREVIEW(.name = "hangar_ships", .prepare = StockHangar, .open = PreviewHangar<TAB_SHIP>)
SCREEN_PREVIEW(.name = "hangar_top_level", .prepare = ReachTopLevel, .open = PreviewHangar<TAB_SHIP>)
SCREEN_PREVIEW(.name = "hangar_unlock", .prepare = StockUnlock, .open = PreviewHangar<TAB_SHIP>)
SCREEN_PREVIEW(.name = "hangar_description", .prepare = StockHangar, .open = PreviewHangar<TAB_SHIP, true>)
SCREEN_PREVIEW(.name = "hangar_drones", .prepare = StockHangar, .open = PreviewHangar<TAB_DRONE>)
SCREEN_PREVIEW(.name = "hangar_training", .prepare = StockHangar, .open = PreviewHangar<TAB_TRAINING_CARD>)
