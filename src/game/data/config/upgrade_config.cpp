/*
 * Serves ship and skill rows by position and settles what an unknown id gives. The constructor
 * takes over the loaded table, numbers its rows and evens out the skill prices; the lookups only
 * read it. Row getters return null on a miss, while sprite getters fall back to a default row or
 * string, because they return references.
 */
#include "game/data/config/upgrade_config.h"

#include "game/data/config/rows.h"
#include "game/data/static.h"

namespace {

template <class Row>
void AssignIds(std::vector<Row>& rows) {
    // The id is not part of RECORD, so it is set here; it must equal the index, as lookups by id
    // go through RowAt.
    for (size_t index = 0; index < rows.size(); ++index) rows[index].id = static_cast<int>(index);
}

}   // namespace

UpgradeConfig::UpgradeConfig(InventoryUpgradeConfig loaded) : asset(std::move(loaded)) {
    AssignIds(asset.listUpgradeConfig);
    AssignIds(asset.listTraining);
    // All skills cost the same, whatever their rows say.
    for (UpgradeTraining& skill : asset.listTraining)
        skill.base_gold_to_up_level = UpgradeTraining().base_gold_to_up_level;
}

const UpgradeShip* UpgradeConfig::GetShipConfig(int id) const { return RowAt(asset.listUpgradeConfig, id); }

const UpgradeShip& UpgradeConfig::Ship(int id) const {
    static const UpgradeShip fallback;
    const UpgradeShip* ship = GetShipConfig(id);
    return ship ? *ship : fallback;
}

const std::string& UpgradeConfig::GetSpriteEvoleShip(int id, int evolve) const {
    const UpgradeShip& ship = Ship(id);
    const std::string* sprite = RowAt(ship.listSpriteEvolve, evolve);
    return sprite ? *sprite : ship.spriteDefault;
}

const std::string& UpgradeConfig::GetSpriteBackForEvole(int step) const {
    static const std::string fallback;
    int last = static_cast<int>(asset.listBackGroundNumerEvole.size()) - 1;
    // With 4 backgrounds, steps -1, 2 and 9 read entries 0, 2 and 3. An empty list makes last -1,
    // so RowAt returns null and the fallback is used.
    const std::string* sprite = RowAt(asset.listBackGroundNumerEvole, std::min(std::max(step, 0), last));
    return sprite ? *sprite : fallback;
}

const std::string& UpgradeConfig::GetBackgoundShipRarity(int shipId) const {
    return GetSpriteBackForEvole(static_cast<int>(Static::GetRarityShipById(shipId)));
}

const UpgradeTraining* UpgradeConfig::GetSkillConfig(int id) const { return RowAt(asset.listTraining, id); }

int UpgradeConfig::GetIdSkillFromName(PILOT_SKILL skill) const {
    const UpgradeTraining* row = FindRow(asset.listTraining, &UpgradeTraining::nameSkill, skill);
    // The id equals the row's index, so it can go straight to GetSkillConfig.
    return row ? row->id : -1;
}

// The level is ignored: the constructor has set the same cost for each skill. An unknown id costs
// 0.
float UpgradeConfig::GetInforGoldToUpLevelSkill(int, int id) const {
    const UpgradeTraining* skill = GetSkillConfig(id);
    return skill ? skill->base_gold_to_up_level : 0;
}
