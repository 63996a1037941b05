#include "game/session/ui_player_data.h"

#include "game/data/config/ui_config.h"
#include "game/data/game_data.h"

namespace {

std::string Key(const char* pattern, PILOT_SKILL skill) {
    std::string key = pattern;
    return key.replace(key.find("@?@"), 3, EnumName(skill));
}

}   // namespace

void UIPlayerData::GetSkill() {
    const GameData& data = *GameData::Instance();
    const UpgradeConfig& config = UIConfig::Instance().GetUpgradeConfig();
    listSkill.clear();
    for (int id = 0; id < config.GetSumSkill(); ++id) {
        PILOT_SKILL skill = config.GetSkillConfig(id)->nameSkill;
        if (!data.NodeHasKey(Key(OwnedSkill::KEY_STORE_SKILL, skill))) continue;
        listSkill.push_back({.nameSkill = skill,
                             .idSkill = config.GetIdSkillFromName(skill),
                             .power = data.GetNodeFloatValue(Key(OwnedSkill::KEY_STORE_POWER_SKILL, skill), 0),
                             .level = data.GetNodeIntValue(Key(OwnedSkill::KEY_STORE_LEVEL_SKILL, skill), 0),
                             .num_upgrade = data.GetNodeIntValue(Key(OwnedSkill::KEY_STORE_NUM_UPGRADE, skill), 0)});
    }
}

void UIPlayerData::SaveSkill() const {
    GameData& data = *GameData::Instance();
    for (const OwnedSkill& skill : listSkill) {
        data.AddValue(Key(OwnedSkill::KEY_STORE_SKILL, skill.nameSkill), skill.idSkill);
        data.AddValue(Key(OwnedSkill::KEY_STORE_LEVEL_SKILL, skill.nameSkill), skill.level);
        data.AddValue(Key(OwnedSkill::KEY_STORE_NUM_UPGRADE, skill.nameSkill), skill.num_upgrade);
        data.AddValue(Key(OwnedSkill::KEY_STORE_POWER_SKILL, skill.nameSkill), skill.power);
    }
}
