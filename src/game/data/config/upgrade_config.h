#pragma once

#include <string>
#include <vector>

#include "game/data/names.h"
#include "platform/io/record.h"

// A ship's upgrade settings. Sprites are given by path.
struct UpgradeShip {
    int id = 0;   // index in the list
    SHIP_NAME nameShip = SHIP_NAME::VALIANT;
    int base_power = 1000;
    ITEM_NAME itemNamePieceForUpgrade = ITEM_NAME::VALIANT_PIECES;
    int max_level = 10;
    int num_peice_to_unlock = 10;
    int num_peice_to_evole = 10;
    int max_evolve = 3;
    std::string spriteDefault, spritePreShow, spriteSelected;
    std::vector<std::string> listSpriteEvolve;   // by evolve step
    std::string spPilot;

    RECORD(nameShip, base_power, itemNamePieceForUpgrade, max_level, num_peice_to_unlock, num_peice_to_evole,
           max_evolve, spriteDefault, spritePreShow, spriteSelected, listSpriteEvolve, spPilot)
};

// A pilot skill's upgrade settings, for the legacy skills that cost gold.
struct UpgradeTraining {
    int id = 0;   // index in the list
    PILOT_SKILL nameSkill = PILOT_SKILL::GUNNERY;
    std::string description;
    ITEM_NAME itemNameForUpgrade = ITEM_NAME::GUNERY_CARD;
    int num_upgrade = 0, max_upgrade = 0;
    int num_card_to_unlock = 0, num_card_to_upgrade = 0;
    int level = 0, max_level = 0;
    float base_gold_to_up_level = 10000;
    float base_percent_damage_inc_after_upgrade = 5;
    float base_power = 0;
    std::string spriteDefault;
    std::vector<std::string> listSpriteUpGrade;   // after the first upgrade, the second ...

    RECORD(nameSkill, description, itemNameForUpgrade, num_upgrade, max_upgrade, num_card_to_unlock,
           num_card_to_upgrade, level, max_level, base_gold_to_up_level, base_percent_damage_inc_after_upgrade,
           base_power, spriteDefault, listSpriteUpGrade)
};

struct InventoryUpgradeConfig {
    std::vector<UpgradeShip> listUpgradeConfig;
    std::vector<std::string> listBackGroundNumerEvole;   // card backgrounds, by rarity or evolve step
    std::vector<UpgradeTraining> listTraining;

    RECORD(listUpgradeConfig, listBackGroundNumerEvole, listTraining)
};

// Ship and skill settings by id. The sprite getters expect a valid id.
class UpgradeConfig {
public:
    UpgradeConfig() = default;
    explicit UpgradeConfig(InventoryUpgradeConfig asset);

    // Returns null for an unknown id.
    const UpgradeShip* GetShipConfig(int id) const;
    int GetSumShip() const { return static_cast<int>(asset.listUpgradeConfig.size()); }
    const std::string& GetSpriteDefaultShip(int id) const { return Ship(id).spriteDefault; }
    const std::string& GetSpritePreShow(int id) const { return Ship(id).spritePreShow; }
    const std::string& GetSpriteShipSelected(int id) const { return Ship(id).spriteSelected; }
    const std::string& GetImgPilot(int id) const { return Ship(id).spPilot; }
    const std::string& GetSpriteEvoleShip(int id, int evolve) const;
    // The step is clamped to the list.
    const std::string& GetSpriteBackForEvole(int step) const;
    const std::string& GetBackgoundShipRarity(int shipId) const;

    const UpgradeTraining* GetSkillConfig(int id) const;
    const UpgradeTraining* GetTrainingUpgrade(int id) const { return GetSkillConfig(id); }
    int GetIdSkillFromName(PILOT_SKILL skill) const;   // -1 if not found
    float GetInforGoldToUpLevelSkill(int level, int id) const;
    int GetSumSkill() const { return static_cast<int>(asset.listTraining.size()); }

private:
    const UpgradeShip& Ship(int id) const;

    InventoryUpgradeConfig asset;
};
