#include "game/core/event_dispatcher.h"
#include "game/data/game_data.h"
#include "game/screens/hangar/craft_page.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/session/quests/quest_data_collection.h"
#include "game/session/tutorial_triggers.h"
#include "game/session/ui_player_infor.h"
#include "game/ui/tut_focus_controller.h"

// The hangar's drones. A drone's id is its DRONE_NAME.
class UIUpdateDroneController : public CraftPage {
protected:
    int Count() const override { return Craft::DroneCount(); }
    Craft Describe(int id) const override { return Craft::Drone(id); }

    int FirstSelection() const override {
        DRONE_NAME tested = std::exchange(Player().currentTestDrone, DRONE_NAME::Empty);
        return tested == DRONE_NAME::Empty ? Selected() : static_cast<int>(tested);
    }

    bool LevelUp(int id) override {
        Craft drone = Describe(id);
        if (Save().Gold() < drone.goldCost) return false;
        Save().UpgradeDrone(DRONE_NAME{id});
        Player().AddGold(-drone.goldCost);
        QuestDataCollection::Instance().TotalLevelDroneAchivements(Save().GetTotalDroneUpgradeLevels());
        PostEvent(EventID::UpdateUI);
        AnalyticsManager::UpgradeDrone(DRONE_NAME{id}, drone.goldCost, drone.level, drone.level + 1, "");
        AnalyticDataCollector::SpentGold(Spent_gold::upgrade, drone.goldCost);
        return true;
    }

    void Unlock(int id) override {
        SpendParts(id);
        Save().UnlockDrone(DRONE_NAME{id});
        QuestDataCollection::Instance().CollectionDroneAchievements(Save().DroneCount());
        if (!Save().DroneSelected(0)) Save().SelectDrone1(DRONE_NAME{id});
        else if (!Save().DroneSelected(1)) Save().SelectDrone2(DRONE_NAME{id});
        TutFocusController::Complete(TutorialData::UnlockDrone);
    }

    void Evolve(int id) override {
        SpendParts(id);
        Save().EvolveDrone(DRONE_NAME{id});
    }

    void PrepareTestFlight(int id) override {
        Player().curIdShipTest = Save().CurrentSelectedShipId();
        Player().SetTestShip(Save().CurrentSelectedShipId());
        Player().SetTestDrone(DRONE_NAME{id});
        Player().curTabUpgradeSwitch = TAB_UPGRADE_SWITCH::TAB_DRONE;
        AnalyticsManager::TestDrone(Describe(id).name);
    }

    bool IsTutorialTarget(TutorialData, int id) const override { return id == FirstDroneToUnlock(); }

private:
    static UIPlayerInfor& Player() { return *UIPlayerInfor::Instance(); }

    void SpendParts(int id) const {
        Craft drone = Describe(id);
        Save().AddItem(EnumName(drone.piece), -drone.pieceCost);
    }

    PROPERTIES(CraftPage)
};
COMPONENT(UIUpdateDroneController)
