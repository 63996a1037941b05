/*
 * Manages the ships and drones the player owns: unlocking, upgrading, evolving and selecting them.
 * Changes to level or evolve end in ChangeShip or ChangeDrone, which recompute the stored power
 * and ask for a save; ChangeShip also copies the ship's figures to GameData. Lookups return null
 * for an item not owned, and the level and evolve getters turn that into 0. Selections are kept in
 * playerProgress and announced by an event.
 */
#include <numeric>

#include "game/core/event_dispatcher.h"
#include "game/data/config/rows.h"
#include "game/data/formula.h"
#include "game/data/game_data.h"
#include "game/data/save/data_keeper.h"
#include "game/data/upcalls.h"

namespace {

int ShipPower(const ShipInfo& ship) {
    return static_cast<int>(Formula::GetShipPower(ship.level, ship.evolve, Formula::GetShipRarityMod(ship.shipId)));
}

// A drone without a configuration row is rated with a rarity factor of 1.
int DronePower(const DroneI& drone) {
    const DroneData* data = GameData::Instance()->drones.Find(drone.droneName);
    return static_cast<int>(Formula::GetDronePower(drone.level, drone.evolve, data ? data->rarityMod : 1));
}

// Works for ships and drones alike, as both have a level. Items at levels 1 and 4 give 5, so each
// new unlock adds 1.
template <class Owned>
int SumOfLevels(const std::vector<Owned>& owned) {
    return std::accumulate(owned.begin(), owned.end(), 0, [](int sum, const Owned& item) { return sum + item.level; });
}

}   // namespace

const ShipInfo* DataKeeper::GetShipInfo(int shipId) const {
    return FindRow(playerShip.ships, &ShipInfo::shipId, shipId);
}

const ShipInfo* DataKeeper::GetShipInfo(SHIP_NAME shipName) const {
    return FindRow(playerShip.ships, &ShipInfo::shipName, shipName);
}

// Adds a row without looking for an existing one; AddUnlockShip is the variant that checks. The
// returned pointer is good only until another ship is added, since the vector may then move its
// rows.
const ShipInfo* DataKeeper::UnlockShip(int shipId, SHIP_NAME shipName) {
    ShipInfo& ship = playerShip.ships.emplace_back(ShipInfo{.shipId = shipId, .shipName = shipName, .level = 1});
    ChangeShip(ship);
    return &ship;
}

// Unlocking an owned ship again does nothing, so its level and evolve are kept.
void DataKeeper::AddUnlockShip(int shipId, SHIP_NAME shipName) {
    if (!GetShipInfo(shipId)) UnlockShip(shipId, shipName);
}

// False means the ship isn't owned, and nothing has changed.
bool DataKeeper::EvolveShip(int shipId) {
    ShipInfo* ship = FindRow(playerShip.ships, &ShipInfo::shipId, shipId);
    if (!ship) return false;
    ++ship->evolve;
    ChangeShip(*ship);
    return true;
}

// Unlike EvolveShip, this also counts towards quests, and only when the upgrade happened.
bool DataKeeper::UpgradeShip(int shipId) {
    ShipInfo* ship = FindRow(playerShip.ships, &ShipInfo::shipId, shipId);
    if (!ship) return false;
    ++ship->level;
    ChangeShip(*ship);
    upcall::countUpgradeForQuests();
    return true;
}

// Call this after changing level or evolve. Power is derived from both, so otherwise the stored
// power and the copies in GameData would keep their old values.
void DataKeeper::ChangeShip(ShipInfo& ship) {
    ship.power = ShipPower(ship);
    SaveSoon();
    // The key is built from name, so name has to be declared first.
    std::string name(EnumName(ship.shipName)), key = "ship_" + name;
    GameData& data = *GameData::Instance();
    data.AddValue(key, name);
    data.AddValue(key + "_level", ship.level);
    data.AddValue(key + "_evolve", ship.evolve);
    data.AddValue(key + "_power", ship.power);
}

int DataKeeper::GetTotalShipUpgradeLevels() const { return SumOfLevels(playerShip.ships); }

int DataKeeper::GetShipLevel(int shipId) const {
    const ShipInfo* ship = GetShipInfo(shipId);
    return ship ? ship->level : 0;
}

int DataKeeper::GetShipEvolve(int shipId) const {
    const ShipInfo* ship = GetShipInfo(shipId);
    return ship ? ship->evolve : 0;
}

// Like UnlockShip, this doesn't check for an existing row, and its pointer lasts only until the
// next drone is added.
const DroneI* DataKeeper::UnlockDrone(DRONE_NAME droneName) {
    DroneI& drone = playerShip.drones.emplace_back(DroneI{.droneName = droneName, .evolve = 1, .level = 1});
    ChangeDrone(drone);
    return &drone;
}

bool DataKeeper::EvolveDrone(DRONE_NAME droneName) {
    DroneI* drone = FindRow(playerShip.drones, &DroneI::droneName, droneName);
    if (!drone) return false;
    ++drone->evolve;
    ChangeDrone(*drone);
    return true;
}

bool DataKeeper::UpgradeDrone(DRONE_NAME droneName) {
    DroneI* drone = FindRow(playerShip.drones, &DroneI::droneName, droneName);
    if (!drone) return false;
    ++drone->level;
    ChangeDrone(*drone);
    upcall::countUpgradeForQuests();
    return true;
}

// Refreshes the derived power, so it must run after the level or evolve change.
void DataKeeper::ChangeDrone(DroneI& drone) {
    drone.power = DronePower(drone);
    SaveSoon();
}

const DroneI* DataKeeper::GetDroneI(DRONE_NAME droneName) const {
    return FindRow(playerShip.drones, &DroneI::droneName, droneName);
}

int DataKeeper::GetDroneLevel(DRONE_NAME droneName) const {
    const DroneI* drone = GetDroneI(droneName);
    return drone ? drone->level : 0;
}

int DataKeeper::GetDroneEvolve(DRONE_NAME droneName) const {
    const DroneI* drone = GetDroneI(droneName);
    return drone ? drone->evolve : 0;
}

int DataKeeper::GetTotalDroneUpgradeLevels() const { return SumOfLevels(playerShip.drones); }

// Posts the event even if the id is unchanged, unlike SelectDrone.
void DataKeeper::SetCurrentSelectedShipId(int shipId) {
    playerProgress.currentSelectedShipId = shipId;
    PostEvent(EventID::SET_INFO_PILOT);
}

void DataKeeper::SelectDrone1(DRONE_NAME droneName) { SelectDrone(playerProgress.drone1Selected, droneName); }
void DataKeeper::SelectDrone2(DRONE_NAME droneName) { SelectDrone(playerProgress.drone2Selected, droneName); }

// The slot is a reference to one of the two selection fields. A drone must be owned, while Empty
// is accepted to clear the slot. Choosing the current drone again posts no event.
void DataKeeper::SelectDrone(DRONE_NAME& slot, DRONE_NAME droneName) {
    bool selectable = droneName == DRONE_NAME::Empty || GetDroneI(droneName);
    if (!selectable || slot == droneName) return;
    slot = droneName;
    PostEvent(EventID::SET_INFO_PILOT);
}

// Slot 0 is the first drone; other numbers read the second.
DRONE_NAME DataKeeper::SelectedDrone(int slot) const {
    return slot == 0 ? playerProgress.drone1Selected : playerProgress.drone2Selected;
}
