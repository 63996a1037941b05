/*
 * Holds a constant table that says, for each quest, which event advances it, how the event's value
 * is applied, where it can be done and which texts describe it. IQuest stores a row's name and
 * looks the row up through Find whenever it needs the event, rule or kind, so a change to these
 * also reaches quests that are already in a save. The position in the table carries meaning too:
 * the leading rows are the achievements, and both IsAchievement and Achievements rely on that.
 */
#include "game/session/quests/quest_conditions.h"

#include "game/data/save/data_keeper.h"

namespace {

using enum QUEST_TYPE2;
using enum EventID;
using enum QuestCondition::Rule;
using Place = QuestCondition::Place;

// Has to equal the number of rows in the achievements block below. If a row is added there without
// raising this, the block's last row drops out of Achievements and loses the gold bonus that
// IQuest adds.
constexpr size_t achievementCount = 11;

// Names are lookup keys stored in saves. IQuest::Condition dereferences what Find returns, so a
// row that a saved quest refers to must keep its name, and names must be unique because Find stops
// at the first match. Rows may share an event: one NOTI_ENEMY_KILLED can advance both ANY_ENEMY
// and ANY_ENEMY_ACHIEVEMENTS. Each row with a seed uses the Set rule, and its seed reads the
// current total from the save, so a player with 4 ships starts the ship collection at 4 and not at
// 0.
constexpr QuestCondition conditions[] = {
    // Achievements
    {"ANY_ENEMY_ACHIEVEMENTS", KILLER, NOTI_ENEMY_KILLED, Count, Place::Campaign, "txt_quest_kill_enemy_achievements"},
    {"USE_BOOSTER_ACHIEVEMENTS", SPEND, USE_BOOSTER_ACHIVEMENTS, Count, Place::Hangar,
     "txt_quest_use_booster_achievements"},
    {"TOTAL_LEVEL_SHIP_ACHIEVEMENTS", SPEND, TOTAL_LEVEL_SHIP_ACHIEVEMENTS, Set, Place::Hangar,
     "txt_quest_total_level_ship_achievements", nullptr,
     [](const DataKeeper& save) { return save.GetTotalShipUpgradeLevels(); }},
    {"GET_STAR_ACHIEVEMENTS", PERFORMANCE, GET_STAR_ACHIEVEMENTS, Set, Place::Campaign,
     "txt_quest_get_star_achievements", nullptr, [](const DataKeeper& save) { return save.TotalStar(); }},
    {"COLLECTION_SHIP_ACHIEVEMENTS", ITEM, COLLECTION_SHIP_ACHIEVEMENTS, Set, Place::Hangar,
     "txt_quest_collection_ship_achievements", nullptr, [](const DataKeeper& save) { return save.GetShipCount(); }},
    {"PASS_X_CAMPAIGN_ACHIEVEMENTS", DIVERSITY, PASS_X_CAMPAIGN_ACHIEVEMENTS, Set, Place::Campaign,
     "txt_quest_pass_x_campaign_achievements", nullptr,
     [](const DataKeeper& save) { return save.GetLevelMaxCurrent(false); }},
    {"PASS_WAVE_X_ENDLESS_ACHIEVEMENTS", DIVERSITY, PASS_WAVE_X_ENDLESS_ACHIEVEMENTS, Set, Place::Endless,
     "txt_quest_pass_wave_x_endless_achievements"},
    {"COMPLETE_A_DAILY_QUEST", ITEM, COMPLETE_A_DAILY_QUEST, Add, Place::Campaign, "txt_quest_complete_a_daily_quest"},
    {"COLLECTION_DRONE_ACHIEVEMENTS", ITEM, COLLECTION_DRONE_ACHIEVEMENTS, Set, Place::Hangar,
     "txt_quest_collection_drone_achievements", nullptr, [](const DataKeeper& save) { return save.GetDroneCount(); }},
    {"PASS_X_CAMPAIGN_HARD_ACHIEVEMENTS", DIVERSITY, PASS_X_CAMPAIGN_HARD_ACHIEVEMENTS, Set, Place::Campaign,
     "txt_quest_pass_x_hardmode_achievements", nullptr,
     [](const DataKeeper& save) { return save.GetLevelMaxCurrent(true); }},
    {"TOTAL_LEVEL_DRONE_ACHIEVEMENTS", SPEND, TOTAL_LEVEL_DRONE_ACHIEVEMENTS, Set, Place::Hangar,
     "txt_quest_total_level_drone_achievements", nullptr,
     [](const DataKeeper& save) { return save.GetTotalDroneUpgradeLevels(); }},

    // Daily quests. The first two are counted by their rows on the quest screen.
    {"VIDEO_ADS", ADS, None, Count, Place::None, "txt_quest_ads", "txt_quest_require"},
    {"LOGIN", LOGIN, None, Count, Place::None, "txt_quest_daily_gift"},
    {"ANY_ENEMY", KILLER, NOTI_ENEMY_KILLED, Count, Place::Campaign, "txt_quest_kill_name", "txt_quest_kill_require"},
    {"SPEND_GOLD", SPEND, NOTI_SPEND_GOLD, Add, Place::Hangar, "txt_quest_spent_gold_name",
     "txt_quest_spent_gold_require"},
    {"UPGRADE", SPEND, NOTI_UPGRADE, Count, Place::Hangar, "txt_quest_upgrade_name", "txt_quest_upgrade_require"},
    {"PASS_WAVE_WITH_TIME", PERFORMANCE, NOTI_PASS_WAVE_WITH_TIME, Count, Place::Campaign, "txt_quest_pass_wave_name",
     "txt_quest_pass_wave_require"},
    {"POWER_UP_COLLECTED", ITEM, NOTI_POWER_UP_COLLECTED, Count, Place::Campaign, "txt_quest_collect_power",
     "txt_quest_collect_power_require"},
    {"KILL_ENEMY_OVERLOAD", ITEM, NOTI_KILLED_XENEMY_WITH_OVERLOAD, Count, Place::Campaign, "txt_quest_overload_kill",
     "txt_quest_overload_kill_require"},
    {"PICK_GOLD", ITEM, NOTI_GOLD_COLLECTED, Count, Place::Campaign, "txt_quest_collect_gold",
     "txt_quest_collect_gold_require"},
    {"KILLER_BOSS", BOSSKILLER, NOTI_BOSS_KILLED, Count, Place::Campaign, "txt_quest_boss", "txt_quest_boss_require"},
    {"PASS_WAVE_X_ENDLESS", DIVERSITY, NOTI_PASS_WAVEX_ENDLESS, Count, Place::Endless, "txt_quest_pass_endless",
     "txt_quest_pass_endless_require"},

    // Only in the saves of older versions
    {"RANDOM_SHIP", KILLER, NOTI_ENEMY_KILLED, CountWithShip, Place::Campaign, "txt_quest_test_ride_name",
     "txt_quest_test_ride_require"},
    {"ANY_ENEMY_WEEKLY", KILLER, NOTI_ENEMY_KILLED, Count, Place::Campaign, "txt_quest_kill_name",
     "txt_quest_kill_require"},
    {"SPEND_CRYSTAL", SPEND, NOTI_SPEND_CRYSTAL, Add, Place::LootBoxes, "txt_quest_spent_crystal_name",
     "txt_quest_spent_crystal_require"},
    {"PASS_WAVE_X_ENDLESS_WEEKLY", DIVERSITY, NOTI_PASS_WAVEX_ENDLESS, Count, Place::Endless, "txt_quest_pass_endless",
     "txt_quest_pass_endless_require"},
    {"PASS_X_CAMPAIGN", DIVERSITY, NOTI_PASS_NEWCAMPAIGN, CountFirstWin, Place::Campaign, "txt_quest_pass_campaign",
     "txt_quest_pass_campaign_require"},
    {"KILLER_BOSS_WEEKLY", BOSSKILLER, NOTI_BOSS_KILLED, Count, Place::Campaign, "txt_quest_boss",
     "txt_quest_boss_require"},
    {"KILLER_MINIBOSS_WEEKLY", BOSSKILLER, NOTI_MINI_BOSS_KILLED, Count, Place::Campaign, "txt_quest_mini_boss",
     "txt_quest_mini_boss_require"},
    {"KILLER_MINIBOSS", BOSSKILLER, NOTI_MINI_BOSS_KILLED, Count, Place::Campaign, "txt_quest_mini_boss",
     "txt_quest_mini_boss_require"},
};

}   // namespace

// Compares addresses, so it works for a row of the table itself and not for a copy. The row at
// index 10 is the last to give true; VIDEO_ADS at index 11 gives false.
bool QuestCondition::IsAchievement() const { return this < conditions + achievementCount; }

const QuestCondition* QuestCondition::Find(std::string_view name) {
    auto* found = std::ranges::find(conditions, name, &QuestCondition::name);
    // The pointer refers to the constant table, so it stays valid for the whole run and can be
    // used with IsAchievement.
    return found == std::end(conditions) ? nullptr : found;
}

// A view of the table's first rows, not a copy, so reordering them there changes the display
// order.
std::span<const QuestCondition> QuestCondition::Achievements() { return {conditions, achievementCount}; }
