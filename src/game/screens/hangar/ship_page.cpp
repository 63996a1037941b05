#include "game/screens/hangar/craft_page.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/session/check_live_time.h"
#include "game/session/quests/quest_data_collection.h"
#include "game/session/tutorial_triggers.h"
#include "game/session/ui_player_infor.h"
#include "game/ui/tut_focus_controller.h"

// The hangar's ships.
class ShipPage : public CraftPage {
public:
    void OnDisable() override { lastShipId = -1; }

protected:
    int Count() const override { return Craft::ShipCount(); }
    Craft Describe(int id) const override { return Craft::Ship(id); }

    int FirstSelection() const override {
        if (std::exchange(Player().isTestRide, false)) return Player().curIdShipTest;
        const std::vector<int>& ready = CheckLiveTime::Instance().listIdShipCanEvolve;
        return CheckLiveTime::canUnlockOrEvolve && !ready.empty() ? ready.front() : Save().CurrentSelectedShipId();
    }

    void OnSelect(int id) override {
        MarkNoticesSeen();
        if (id == lastShipId) return;
        if (lastShipId >= 0) {
            AnalyticsManager::ViewShip(Describe(lastShipId).name, AnalyticDataCollector::GetViewShipDuration());
        }
        lastShipId = id;
        AnalyticDataCollector::StartViewShip();
    }

    bool LevelUp(int id) override {
        if (!Player().UpgradeShip(id)) return false;
        QuestDataCollection::Instance().TotalLevelShipAchivements(Save().GetTotalShipUpgradeLevels());
        TutFocusController::Complete(TutorialData::UpgradeShip);
        return true;
    }

    void Unlock(int id) override {
        Player().UnlockShip(id);
        Save().AddNewShipUnlocked(id);
        QuestDataCollection::Instance().CollectionShipAchievements(Save().GetShipCount());
        TutFocusController::Complete(TutorialData::UnlockShip);
        MarkNoticesSeen();
    }

    void Evolve(int id) override {
        Player().EvolveShip(id);
        TutFocusController::Complete(TutorialData::EvolveShip);
        MarkNoticesSeen();
    }

    void PrepareTestFlight(int id) override {
        Player().curIdShipTest = id;
        Player().SetTestShip(id);
        Player().SetTestDrone(DRONE_NAME::Empty);
        Player().curTabUpgradeSwitch = TAB_UPGRADE_SWITCH::TAB_SHIP;
        AnalyticsManager::TestShip(id);
    }

    bool IsTutorialTarget(TutorialData tutorial, int id) const override {
        if (tutorial == TutorialData::UnlockShip) return id == FirstShipToUnlock();
        return id == (tutorial == TutorialData::EvolveShip ? FirstShipToEvolve() : 0);
    }

private:
    static UIPlayerInfor& Player() { return *UIPlayerInfor::Instance(); }

    // Clears the tab's badge until one more ship can be unlocked or evolved.
    static void MarkNoticesSeen() {
        CheckLiveTime& checks = CheckLiveTime::Instance();
        checks.ShowNotiCanEvolve();   // rebuilds the list
        checks.SetViewedShipCanEvolve();
        checks.ShowNotiCanEvolve();
    }

    int lastShipId = -1;   // the ship whose viewing time is running
    PROPERTIES(CraftPage)
};
COMPONENT(ShipPage)
