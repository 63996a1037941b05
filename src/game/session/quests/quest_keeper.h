#pragma once

#include <string>
#include <string_view>
#include <vector>

// A quest as others see it.
struct IQuest {
    bool isFinish = false;
    bool questFinishViewed = false;   // or claimed
    std::string strTypeQuest;         // "KILLER", "SPEND", "ADS" ...
    std::string strCondition;
};

// The player's quests. There are none yet.
class QuestKeeper {
public:
    void LoadData() {}
    void SaveQuest() {}
    void CheckRefeshDailyQuest() {}                  // new ones when the day is over
    static bool isHasDailyGift() { return false; }   // one waits to be collected

    // The first daily quest, else achievement, with that condition.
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
