/*
 * Merges the typed quest lists into one map from condition name to levels, then picks a level by
 * the finish count in the save. The public lookups go through Levels, so an unknown type and a
 * quest without levels look the same to them. The count is read from the save at call time and not
 * cached here.
 */
#include "game/data/config/quest_config.h"

#include "game/data/game_data.h"
#include "platform/base/random.h"

IQuestConfig::IQuestConfig(const InventoryQuest& questConfig) {
    auto add = [this](const auto& rows) {
        for (const auto& row : rows) dicAllQuest.emplace(EnumName(row.type), row.listConfigReward);
    };
    add(questConfig.cfgkillingQuest);
    add(questConfig.cfgSpendQuest);
    add(questConfig.cfgPerformanceQuest);
    add(questConfig.cfgItemQuest);
    add(questConfig.cfgDiversityQuest);
    add(questConfig.cfgBossQuest);
    add(questConfig.cfgAdsQuest);
    add(questConfig.cfgLoginQuest);
}

const std::vector<QuestReward>* IQuestConfig::Levels(std::string_view quest_type) const {
    auto found = dicAllQuest.find(quest_type);
    // Treating an empty list as missing keeps size() - 1 in GetRewardQuest from wrapping around.
    return found == dicAllQuest.end() || found->second.empty() ? nullptr : &found->second;
}

float IQuestConfig::GetValueTargetQuest(std::string_view quest_mode, std::string_view quest_type, bool isRandom) const {
    const std::vector<QuestReward>* levels = Levels(quest_type);
    // A random target ignores the finish count, so it may differ from the target in
    // GetRewardQuest.
    if (levels && isRandom) return Random::gameplay.Pick(*levels).sumValQuest;
    const QuestReward* level = GetRewardQuest(quest_mode, quest_type);
    return level ? level->sumValQuest : 0;
}

const QuestReward* IQuestConfig::GetRewardQuest(std::string_view quest_mode, std::string_view quest_type) const {
    const std::vector<QuestReward>* levels = Levels(quest_type);
    if (!levels) return nullptr;
    auto claimed = static_cast<size_t>(Save().GetFinishQuestCount(quest_mode, quest_type));
    // With 3 levels, counts 0, 1 and 2 pick indices 0, 1 and 2, and a count of 5 still picks 2.
    return &(*levels)[std::min(claimed, levels->size() - 1)];
}

bool IQuestConfig::IsHasNextLevelQuest(std::string_view quest_mode, std::string_view quest_type) const {
    const std::vector<QuestReward>* levels = Levels(quest_type);
    if (!levels) return false;
    // Turns false once the count reaches the number of levels, while GetRewardQuest goes on
    // returning the last one.
    return Save().GetFinishQuestCount(quest_mode, quest_type) < static_cast<int>(levels->size());
}
