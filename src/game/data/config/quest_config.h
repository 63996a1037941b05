#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "game/data/reward.h"
#include "platform/io/record.h"

// Quest conditions. Saves store them by name, so names must never change and must be unique across these enums.
enum class QUEST_TYPE2 { KILLER, SPEND, PERFORMANCE, ITEM, DIVERSITY, BOSSKILLER, ADS, LOGIN };

enum class QUEST_KILLER { ANY_ENEMY, RANDOM_SHIP, ANY_ENEMY_WEEKLY, ANY_ENEMY_ACHIEVEMENTS };

enum class QUEST_SPEND {
    SPEND_CRYSTAL,
    SPEND_GOLD,
    UPGRADE,
    USE_BOOSTER_ACHIEVEMENTS,
    TOTAL_LEVEL_SHIP_ACHIEVEMENTS,
    TOTAL_LEVEL_DRONE_ACHIEVEMENTS,
};

enum class QUEST_PERFORMANCE { PASS_WAVE_WITH_TIME, GET_STAR_ACHIEVEMENTS };

enum class QUEST_ITEM {
    POWER_UP_COLLECTED,
    KILL_ENEMY_OVERLOAD,
    PICK_GOLD,
    COLLECTION_SHIP_ACHIEVEMENTS,
    COMPLETE_A_DAILY_QUEST,
    COLLECTION_DRONE_ACHIEVEMENTS,
};

enum class QUEST_DIVERSITY {
    PASS_WAVE_X_ENDLESS_WEEKLY,
    PASS_X_CAMPAIGN,
    PASS_WAVE_X_ENDLESS,
    PASS_X_CAMPAIGN_ACHIEVEMENTS,
    PASS_WAVE_X_ENDLESS_ACHIEVEMENTS,
    PASS_X_CAMPAIGN_HARD_ACHIEVEMENTS,
};

enum class QUEST_BOSS { KILLER_BOSS_WEEKLY, KILLER_MINIBOSS_WEEKLY, KILLER_BOSS, KILLER_MINIBOSS };
enum class QUEST_ADS { VIDEO_ADS };
enum class QUEST_LOGIN { LOGIN };

// One level of a quest: its target and its reward.
struct QuestReward : UIReward {
    float sumValQuest = 0;

    RECORD_OF(UIReward, sumValQuest)
};

template <class Condition>
struct QuestConfigRow {
    Condition type{};
    std::vector<QuestReward> listConfigReward;

    RECORD(type, listConfigReward)
};
using QuestKillingConfig = QuestConfigRow<QUEST_KILLER>;
using QuestSpendConfig = QuestConfigRow<QUEST_SPEND>;
using QuestPerformConfig = QuestConfigRow<QUEST_PERFORMANCE>;
using QuestItemConfig = QuestConfigRow<QUEST_ITEM>;
using QuestDiversityConfig = QuestConfigRow<QUEST_DIVERSITY>;
using QuestBossConfig = QuestConfigRow<QUEST_BOSS>;
using QuestAdsConfig = QuestConfigRow<QUEST_ADS>;
using QuestLoginConfig = QuestConfigRow<QUEST_LOGIN>;

struct InventoryQuest {
    std::vector<QuestKillingConfig> cfgkillingQuest;
    std::vector<QuestSpendConfig> cfgSpendQuest;
    std::vector<QuestPerformConfig> cfgPerformanceQuest;
    std::vector<QuestItemConfig> cfgItemQuest;
    std::vector<QuestDiversityConfig> cfgDiversityQuest;
    std::vector<QuestBossConfig> cfgBossQuest;
    std::vector<QuestAdsConfig> cfgAdsQuest;
    std::vector<QuestLoginConfig> cfgLoginQuest;

    RECORD(cfgkillingQuest, cfgSpendQuest, cfgPerformanceQuest, cfgItemQuest, cfgDiversityQuest, cfgBossQuest,
           cfgAdsQuest, cfgLoginQuest)
};

// The levels of each quest. The current level is the number of rewards claimed, clamped to the last level.
class IQuestConfig {
public:
    IQuestConfig() = default;
    explicit IQuestConfig(const InventoryQuest& questConfig);

    // quest_mode is the name of a QUEST_TYPE2, quest_type the name of a condition.
    float GetValueTargetQuest(std::string_view quest_mode, std::string_view quest_type, bool isRandom = false) const;
    const QuestReward* GetRewardQuest(std::string_view quest_mode, std::string_view quest_type) const;
    bool IsHasNextLevelQuest(std::string_view quest_mode, std::string_view quest_type) const;

private:
    const std::vector<QuestReward>* Levels(std::string_view quest_type) const;

    std::map<std::string, std::vector<QuestReward>, std::less<>> dicAllQuest;
};
