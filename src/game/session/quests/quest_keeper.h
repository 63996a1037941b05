#pragma once

#include <string>
#include <string_view>
#include <vector>

// The public state of a quest.
struct IQuest {
    bool isFinish = false;
    bool questFinishViewed = false;   // or claimed
    std::string strTypeQuest;         // "KILLER", "SPEND", "ADS" ...
    std::string strCondition;
};

// The player's quests. Not implemented yet.
class QuestKeeper {
public:
    void LoadData() {}
    void SaveQuest() {}
    void CheckRefeshDailyQuest() {}                  // replaces them when the day ends
    static bool isHasDailyGift() { return false; }   // true if a gift is unclaimed

    // Returns the first daily quest with that condition, else the first such achievement, else null.
    const IQuest* GetQuest(std::string_view condition) const {
        for (const auto* list : {&listDailyQuest, &listAchievementsQuest}) {
            for (const IQuest& quest : *list) {
                if (quest.strCondition == condition) return &quest;
            }
        }
        return nullptr;
    }

    std::vector<IQuest> listDailyQuest, listAchievementsQuest;
};
