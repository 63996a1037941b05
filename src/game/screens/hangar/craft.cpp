/*
 * Builds Craft snapshots by joining the config tables with the player's save. Ship and Drone do
 * this for one id each, filling the forms and the level first, because the costs and the power are
 * worked out from them. MadeFrom and IsSpare search by piece through these same snapshots. A
 * snapshot is a copy, so after anything is spent a new one has to be made.
 */
#include "game/screens/hangar/craft.h"

#include "game/data/config/ui_config.h"
#include "game/data/formula.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/session/ui_player_infor.h"

namespace {

const std::vector<DroneInfo>& DroneCards() { return UIConfig::Instance().GetDroneUpgradeConfig().asset.listDroneInfo; }

// Takes the name by value to lower it in place: "Abc" gives "txt_ship_info_abc_". The caller
// completes the key with the number of the form.
std::string DescriptionKey(const char* prefix, std::string name) {
    for (char& letter : name) letter = static_cast<char>(std::tolower(letter));
    return prefix + name + "_";
}

// A craft that isn't owned shows its power at level 1.
template <class PowerAt>
void SetPower(Craft& craft, PowerAt powerAt) {
    int level = std::max(craft.level, 1);
    craft.power = static_cast<int>(std::lrint(powerAt(level)));
    // The power is rounded but the gain is cut to a whole number: 100.4 followed by 107.2 shows as
    // 100 with a gain of 6.
    craft.powerGain = static_cast<int>(powerAt(level + 1) - powerAt(level));
}

}   // namespace

int Craft::ShipCount() { return UIConfig::Instance().GetUpgradeConfig().GetSumShip(); }
int Craft::DroneCount() { return static_cast<int>(DroneCards().size()); }

Craft Craft::Ship(int id) {
    // The row is dereferenced unchecked, so the id must be one the table knows, from 0 to
    // ShipCount() - 1.
    const UpgradeShip& row = *UIConfig::Instance().GetUpgradeConfig().GetShipConfig(id);
    const UIPlayerInfor& player = *UIPlayerInfor::Instance();
    Craft ship{.name = std::string(EnumName(row.nameShip)),
               .rarity = Static::GetRarityShipById(id),
               .portraits = row.listSpriteEvolve,
               .pilot = row.spPilot,
               .piece = row.itemNamePieceForUpgrade,
               .isOwned = player.HasOwnShip(id),
               .isFlown = id == Save().CurrentSelectedShipId(),
               .form = Save().GetShipEvolve(id),
               .level = Save().GetShipLevel(id),
               .goldCost = static_cast<int>(player.GetGoldForLevelUp(id)),
               .pieces = player.GetShipPieceQuantity(id)};
    // Leaves exactly one portrait per form, as FormCount is the size of this list. A max_evolve of
    // 3 gives 4; missing pictures become the default one, and surplus ones are dropped. IsLastForm
    // below depends on it.
    ship.portraits.resize(row.max_evolve + 1, row.spriteDefault);
    ship.descriptionKey = DescriptionKey("txt_ship_info_", ship.name);
    // Both limits apply: the ship's own and that of its present form, so evolving can raise the
    // cap until the ship's limit is reached.
    ship.levelCap = std::min(row.max_level, UIPlayerInfor::GetMaxLevelForEvolve(ship.form));
    // A ship that isn't owned asks for the cost of form 0, which unlocks it. An owned one at form
    // 1 asks for that of form 2, and at the last form the cost stays 0.
    if (!ship.IsLastForm()) ship.pieceCost = Formula::GetPieceCostToEvolveShip(ship.isOwned ? ship.form + 1 : 0);
    SetPower(ship, [&](int level) { return player.GetPowerAfterUpLevelShip(id, level, ship.form); });
    return ship;
}

Craft Craft::Drone(int id) {
    // The id is a position in the list of cards, from 0 to DroneCount() - 1.
    const DroneInfo& card = DroneCards()[id];
    const std::vector<DroneEvolve>& steps = UIConfig::Instance().GetDroneEvolveConfig().asset.listDroneEvolve;
    int evolve = std::min(Save().GetDroneEvolve(card.drone_name), card.max_evolve);   // 1 once it is unlocked
    // The saved evolve counts from 1 with 0 for locked, while form counts from 0, so evolve 2 is
    // form 1 and a locked drone also shows form 0. The piece cost is in the row of the saved
    // value: row 0 for unlocking, row 2 for going from 2 to 3. The table therefore needs a row for
    // max_evolve as well.
    Craft drone{.isDrone = true,
                .name = std::string(EnumName(card.drone_name)),
                .rarity = card.droneRatity,
                .piece = card.drone_part,
                .isOwned = Save().GetDroneI(card.drone_name) != nullptr,
                .isFlown = Save().SelectedDrone(0) == card.drone_name || Save().SelectedDrone(1) == card.drone_name,
                .form = std::max(evolve - 1, 0),
                .level = Save().GetDroneLevel(card.drone_name),
                .pieces = Save().GetItemQuantity(EnumName(card.drone_part)),
                .pieceCost = steps[evolve].drone_part};
    // The last form uses the picture without a suffix. A max_evolve of 3 gives "-1", "-2" and then
    // the plain name.
    for (int form = 1; form < card.max_evolve; ++form) {
        drone.portraits.push_back(card.imgDrone + "-" + std::to_string(form));
    }
    drone.portraits.push_back(card.imgDrone);
    drone.descriptionKey = DescriptionKey("txt_drone_info_", drone.name);
    // Indexed by form and not by evolve: the cap belongs to the present form, one row before the
    // cost of the next.
    drone.levelCap = steps[drone.form].max_upgrade_lv;
    drone.goldCost = GetGoldRequireUpgradeDrone(drone.level);
    const DroneData* data = GameData::Instance()->drones.Find(card.drone_name);
    // Here forms count from 1, and a drone without game data gets a neutral rarity factor.
    SetPower(drone,
             [&](int level) { return Formula::GetDronePower(level, drone.form + 1, data ? data->rarityMod : 1); });
    return drone;
}

// Makes a full snapshot per id until one matches, ships before drones, so it is costly to call in
// a loop. Empty if no craft uses the piece.
std::optional<Craft> Craft::MadeFrom(ITEM_NAME piece) {
    for (int id = 0; id < ShipCount(); ++id) {
        if (Craft ship = Ship(id); ship.piece == piece) return ship;
    }
    for (int id = 0; id < DroneCount(); ++id) {
        if (Craft drone = Drone(id); drone.piece == piece) return drone;
    }
    return {};
}

bool Craft::IsSpare(ITEM_NAME piece) {
    const std::optional<Craft> craft = MadeFrom(piece);
    // A craft that isn't owned never counts as having its last form, so its pieces aren't spare;
    // nor is an item that belongs to no craft.
    return craft && craft->IsLastForm();
}

int Craft::GetGoldRequireUpgradeDrone(int level) { return Formula::UpgradeShipCost(level); }

// Forms beyond the ends are clamped: 2 gives "A", and both 3 and 5 give "S".
std::string Craft::RankName(int form) { return {"CBAS"[std::clamp(form, 0, 3)]}; }

std::string Craft::RarityName() const {
    // Every rarity other than common and rare is named "epic".
    return rarity == SHIP_RARITY::COMMON ? "starter" : rarity == SHIP_RARITY::RARE ? "rare" : "epic";
}
