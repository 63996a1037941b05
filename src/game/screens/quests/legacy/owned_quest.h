/*
 * Declares the record of a saved quest and the key strings for it, with an early quest base class
 * beside them. It is data only: nothing here reads or writes a preference or fills in a
 * placeholder.
 */
#pragma once

#include "game/screens/quests/legacy/quest_infor.h"

// A saved quest of the old model, and the preference keys reserved for it. "@type@" and "@id@" are placeholders.
struct OwnedQuest {
    // The empty braces give the first enumerator, so a fresh record is an INGAME quest of the
    // daily type.
    QUEST_PROPER questProperty{};
    QUEST_TYPE questType{};
    // All four start at zero, and the claimed flag is kept as an int like the rest.
    int idQuest = 0, levelQuest = 0, curProgress = 0, isClaim = 0;
    std::string timeQuest;

    // With 7 put in for "@id@" this becomes "key_store_level_quest_in_game_7".
    static constexpr const char* KEY_STORE_LEVEL_QUEST_IN_GAME = "key_store_level_quest_in_game_@id@";
    static constexpr const char* KEY_STORE_LEVEL_QUEST_OUT_GAME = "key_store_level_quest_out_game_@id@";
    static constexpr const char* KEY_STORE_TIME_DAILY_QUEST = "time_daily";
    static constexpr const char* KEY_STORE_DAILY_QUEST = "daily_quest";
    static constexpr const char* KEY_STORE_SUM_DAILY_QUEST = "sum_daily_quest";
    static constexpr const char* KEY_STORE_TIME_WEEKY_QUEST = "weeky_quest";
    static constexpr const char* KEY_STORE_WEEKY_QUEST = "weeky_quest";
    static constexpr const char* KEY_STORE_SUM_WEEKY_QUEST = "sum_weeky_quest";
    // Keys from here on need both placeholders replaced, or different quests would share one
    // entry.
    static constexpr const char* KEY_STORE_QUEST_TYPE = "@type@_quest_type_@id@";
    static constexpr const char* KEY_STORE_QUEST_PROPERTY = "@type@_quest_property_@id@";
    static constexpr const char* KEY_STORE_QUEST_IDQUEST = "@type@_quest_id_quest_@id@";
    static constexpr const char* KEY_STORE_QUEST_LEVEL = "@type@_quest_level_@id@";
    static constexpr const char* KEY_STORE_QUEST_CURPROGRESS = "@type@_quest_cur_progress_@id@";
    static constexpr const char* KEY_STORE_QUEST_CLAIMED = "@type@_quest_@id@_is_claimed";
};

enum class QuestType { Kill, StageComplete, ShipUpdgrade };

// The earliest form of a quest.
struct Quest {
    // Virtual, so that a derived quest can be deleted through a Quest pointer.
    virtual ~Quest() = default;
    virtual void CheckProgress() {}

    QuestType questType{};
};
