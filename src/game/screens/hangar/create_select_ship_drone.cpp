#include "game/screens/hangar/create_select_ship_drone.h"

#include "game/core/event_dispatcher.h"
#include "game/data/config/ui_config.h"
#include "game/data/game_data.h"
#include "game/screens/hangar/select_ship_drone_controller.h"

void CreateSelectShipDrone::Init(const std::function<void()>& onSelected) {
    PostEvent(EventID::NOTI_HIDE_TOOL_TIP);
    SelectShipDroneController::OpenPopup()->SetCallBackShipChoose(onSelected);
    Save().SetFirstTimeProgression(EnumName(UNLOCK_PROGRESS::HAS_NEW_SHIP));
}

void CreateSelectShipDrone::SelectNextShip() {
    DataKeeper& keeper = Save();
    int current = keeper.CurrentSelectedShipId(), next = INT_MAX, first = INT_MAX;
    for (const ShipInfo& ship : keeper.GetListShips()) {
        first = std::min(first, ship.shipId);
        if (ship.shipId > current) next = std::min(next, ship.shipId);
    }
    if (first == INT_MAX) return;
    const int chosen = next != INT_MAX ? next : first;
    keeper.SetCurrentSelectedShipId(chosen);
    keeper.RemoveNewShipUnlocked(chosen);
}

std::string CreateSelectShipDrone::SelectedShipSprite() {
    const DataKeeper& keeper = Save();
    const ShipInfo* ship = keeper.GetShipInfo(keeper.CurrentSelectedShipId());
    return UIConfig::Instance().GetUpgradeConfig().GetSpriteEvoleShip(keeper.CurrentSelectedShipId(),
                                                                      ship ? ship->evolve : 0);
}
