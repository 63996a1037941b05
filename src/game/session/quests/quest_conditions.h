#pragma once

#include <span>
#include <string_view>

#include "game/core/event_id.h"
#include "game/data/config/quest_config.h"

class DataKeeper;

// What a quest counts, how it is described and where it can be done.
struct QuestCondition {
    // How an event and its value change the progress.
    enum class Rule { Count, Add, Set, CountWithShip, CountFirstWin };
    enum class Place { None, Campaign, Endless, Hangar, LootBoxes };

    std::string_view name;   // of a value of the kind's enum
    QUEST_TYPE2 kind;
    EventID event;
    Rule rule;
    Place place;
    const char* titleKey;
    const char* requirementKey = nullptr;       // null if it is the title
    int (*seed)(const DataKeeper&) = nullptr;   // the progress that a new achievement starts with

    bool IsAchievement() const;

    // Returns null for an unknown name.
    static const QuestCondition* Find(std::string_view name);
    static std::span<const QuestCondition> Achievements();   // in display order
};
