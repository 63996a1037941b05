/*
 * Prepares the player's ship for battle and passes orders on to its models and drones. OnCreate
 * finds the nodes, Start applies training and boosters, and SetupShip picks the model and gives
 * the models their level and evolution. One model is current, but shooting and gun levels go to
 * the whole list, so a model shown later is already in step. The drones live in a separate object
 * made by InitDrone, and calls to them do nothing until it exists.
 */
#include "game/battle/player/ship_controller.h"

#include "game/battle/hud/ui_navi_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/drones/drone_controller.h"
#include "game/battle/player/lightning_manager.h"
#include "game/battle/player/magnet.h"
#include "game/battle/player/ships/base_ship.h"
#include "game/core/event_dispatcher.h"
#include "game/data/formula.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/services/analytics/analytic_in_game.h"
#include "game/session/ui_player_infor.h"
#include "platform/collision/contacts.h"
#include "platform/io/preferences.h"

// Setup of ship models, guns and drones. See also ship_flight.cpp, ship_power_ups.cpp and pilot_training.cpp.

void ShipController::OnCreate() {
    boxCollider = GetNode()->Get<Collider>();
    // Without a saved preference the default of 1 selects the first style.
    controlStyleA = Preferences::Get("ControlStyle", 1) == 1;
    // The size_t picks the lookup by index; the other Child calls here look up by name.
    ships = GetNode()->Child(size_t{1});
    listShips = ships->GetAllInChildren<BaseShip>();
    magnet = GetNode()->Get<Magnet>();
    lightningManager = GetNode()->GetInChildren<LightningManager>();
}

void ShipController::Start() {
    if (Static::flags.testMode) {
        SetupModels();
        ShowShip(currentShipIndex);
    }
    // Runs before SetBooster and before InitDrone needs the drone damage multiplier that training
    // sets.
    SetPilotTraining();
    auto* battle = GameController::Instance();
    if (!battle->isEndless() && !battle->isTestShip()) SetBooster();
    // SHIP_READY is posted after the fly-in and again after each completed revival that returns to
    // the fight, so the drones are moved both times.
    RegisterListener(*this, EventID::SHIP_READY, &ShipController::MoveDrone);
}

// Gives null both for an id without a record and for a record without a node of that name.
BaseShip* ShipController::FindModel(int shipId) const {
    const ShipData* record = GameData::Instance()->ships.Find(ShipData::KeyOf(shipId));
    Node* model = record ? ships->Child(record->shipName) : nullptr;
    return model ? model->Get<BaseShip>() : nullptr;
}

void ShipController::SetupShip(int shipId, int shipLevel, int evolveLevel) {
    currentShip = FindModel(shipId);
    if (!currentShip) {
        LogError("No model for ship " + ShipData::KeyOf(shipId));
        // The battle goes on with the first model, so the list must not be empty. The requested id
        // is still stored below.
        currentShip = listShips.front();
    }
    currentShipIndex = shipId;
    currentShipLevel = shipLevel;
    currentEvolveLevel = evolveLevel;
    // SetupModels reads the level and evolution from the fields, so they are assigned first.
    SetupModels();
    for (BaseShip* ship : listShips) {
        if (ship != currentShip) ship->DisableShip();
    }
    lightningManager->lightningDamage = lightningBaseDamage * Formula::GetShipUpgradeModifier(shipLevel);
}

void ShipController::ResetShip() {
    ShipStopShooting();
    for (BaseShip* ship : listShips) ship->DisableShip();
    moveAble = false;
    isDead = false;
    ships->SetActive(true);
    // Stays on until FlyInDone hands over control, so nothing can hurt the ship while it flies in.
    invulnerable = true;
    GetNode()->SetWorldPosition(inScreenPosition);
}

void ShipController::ShipShoot() {
    for (BaseShip* ship : listShips) ship->ShipStart();
    DroneShoot();
}

void ShipController::ShipStopShooting() {
    for (BaseShip* ship : listShips) ship->ShipStop();
    DroneStopShoot();
}

void ShipController::DisableAllHitBox() { boxCollider->SetEnabled(false); }

// Switching models

void ShipController::ShowShip(int shipId) {
    BaseShip* model = FindModel(shipId);
    // An unknown id leaves the present model on show, whereas SetupShip falls back to the first
    // one.
    if (!model) return LogError("No model for ship " + ShipData::KeyOf(shipId));
    currentShipIndex = shipId;
    currentShip = model;
    for (BaseShip* ship : listShips) {
        if (ship == currentShip) ship->EnableShip();
        else ship->DisableShip();
    }
}

void ShipController::ChangeShip(bool isNext) {
    int count = static_cast<int>(GameData::Instance()->ships.size()), shipId = currentShipIndex;
    // Adding count - 1 steps back without going negative: with 5 ships, going back from 0 gives (0
    // + 4) % 5 = 4. Ids without a model are skipped, so at least one id from 0 to count - 1 must
    // have a model or the loop would not end.
    do shipId = (shipId + (isNext ? 1 : count - 1)) % count;
    while (!FindModel(shipId));
    ShowShip(shipId);
    ChangeDroneMotherShip();
}

void ShipController::SwitchShip(int shipId) {
    ShowShip(shipId);
    // A ship with no stored info takes over the level and evolution of the one before it.
    if (const ShipInfo* stored = Save().GetShipInfo(shipId)) {
        currentShipLevel = stored->level;
        currentEvolveLevel = stored->evolve;
    }
    currentShip->SetupShip(ShipData::KeyOf(shipId), currentEvolveLevel, currentShipLevel);
    // Brings the new model to the gun level already reached in this battle.
    currentShip->GunUpgrade(currentPowerUp);
    ChangeDroneMotherShip();
}

void ShipController::ChangeShipPower(int power) {
    // The value is taken as given, without the limit of maxPowerUp that ApplyGunUpgrade applies.
    currentPowerUp = power;
    for (BaseShip* ship : listShips) ship->GunUpgrade(power);
    UINaviInGame::Instance()->SetNumPowerActivated(power);
}

void ShipController::ChangeShipEvolve(int evolve) {
    currentEvolveLevel = evolve;
    SetupModels();
    // The drones follow the node that ActiveShip returns, so they are given it afresh once the
    // models have been set up.
    ChangeDroneMotherShip();
}

void ShipController::ChangeShipLevel(int level) {
    currentShipLevel = level;
    SetupModels();
}

void ShipController::SetupModels() {
    for (const auto& [key, record] : GameData::Instance()->ships) {
        // Records without a model are skipped. The rest share one level and evolution, whichever
        // ship is current.
        if (Node* model = ships->Child(record.shipName))
            model->Get<BaseShip>()->SetupShip(key, currentEvolveLevel, currentShipLevel);
    }
}

// Drones

void ShipController::InitDrone() {
    if (droneController) droneController->GetNode()->Destroy();   // left over from the previous battle
    Node* drones = Instantiate("Prefabs/Drones/PlayerDrone");
    drones->name = "MyDrone";
    droneController = drones->Get<DroneController>();

    Node* ship = currentShip->ActiveShip();
    DataKeeper& keeper = Save();
    if (Static::flags.testMode) {
        droneController->InitDroneController(ship, DRONE_NAME::Falcon, DRONE_NAME::Grosbeak);
        // The arguments are evolution, then level. A tested ship gets a single drone at evolution
        // 4 and level 60, with the second slot empty.
        droneController->SetupDrone(1, 1);
    } else if (GameController::Instance()->isTestShip()) {
        droneController->InitDroneController(ship, UIPlayerInfor::Instance()->currentTestDrone, DRONE_NAME::Empty);
        droneController->SetupDrone(4, 60);
    } else {
        droneController->InitDroneController(ship, keeper.SelectedDrone(0), keeper.SelectedDrone(1));
        droneController->SetupDrone();
        // Drones used in test mode or with a test ship are not reported.
        AnalyticInGame::UseDrone(keeper.SelectedDrone(0), keeper.SelectedDrone(1));
    }
    droneController->SetDroneDamage(droneDamageMultiplier);
}

void ShipController::ChangeDroneMotherShip() {
    if (droneController) droneController->ChangeMotherShip(currentShip->ActiveShip());
}

void ShipController::DroneShoot() {
    // The check matters before the first InitDrone: ResetShip stops the shooting and so reaches
    // the drones, which may not exist yet.
    if (droneController) droneController->SetShooting(true);
}

void ShipController::DroneStopShoot() {
    if (droneController) droneController->SetShooting(false);
}

void ShipController::ChangeDrone(int side, DRONE_NAME droneName) {
    if (droneController) droneController->SwitchDrone(droneName, side);
}

void ShipController::SetupDrone(int evolve, int level) {
    if (droneController) droneController->SetupDrone(evolve, level);
}

void ShipController::SpawnDrone() {
    if (droneController) droneController->SpawnDrone();
}

void ShipController::MoveDrone() {
    if (droneController) droneController->MoveDrone(true);
}

void ShipController::DroneDie() {
    if (droneController) droneController->DroneDie();
}

void ShipController::DroneFlyOut(float y, float speed) {
    if (droneController) droneController->ToInfinityAndBeyond(y, speed);
}

std::array<BaseDrone*, 2> ShipController::CurrentDrones() const {
    // The empty braces give two null pointers, so callers can check each slot in the same way with
    // or without drones.
    return droneController ? droneController->currentDrones : std::array<BaseDrone*, 2>{};
}

COMPONENT(ShipController)
