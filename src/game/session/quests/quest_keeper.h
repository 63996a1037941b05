#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/session/quests/quest.h"

// The player's daily quests, which are replaced after midnight, and achievements. Pointers to quests are valid until
// the next call that changes a list.
class QuestKeeper {
public:
    // Reads the quest file and creates whatever is missing or out of date.
    void LoadData();
    // Writes the quests together with the rest of the save: a kill never separates a claim from its reward. `copies`
    // are those of Journal::Save.
    void SaveQuest(int copies = 1);
    void SaveIfChanged();
    std::string GetQuestJson() const;

    void CheckRefeshDailyQuest();   // replaces them when the day has ended

    // Returns the first daily quest with that condition, else the first such achievement, else null.
    IQuest* GetQuest(std::string_view condition);

    // Passes an event to every quest.
    void Count(EventID event, float value);
    void CountWatchedVideo();
    // Grants the reward of a finished quest, moves it to its next level and saves. Otherwise returns false.
    bool Claim(std::string_view condition);
    // For a gift that was collected from the quest's row: pays the login quest too, and removes it.
    void ClaimDailyGiftQuest();
    void RemoveDailyGiftQuest();
    void RemoveDailyQuest(size_t index);
    void AddQuestAds();
    // The quest screen has shown what can be claimed.
    void SetViewed(IQuest& quest);

    std::vector<IQuest> listDailyQuest, listAchievementsQuest;   // in display order
    bool isHasAdsQuest = false;
    bool isHasDailyGift = false;   // today's gift is unclaimed
    bool isHasAchievements = false;

    RECORD(listDailyQuest, listAchievementsQuest, isHasAdsQuest, isHasDailyGift, isHasAchievements)

private:
    void Parse(const std::string& text);
    void SaveClaim();
    void CreateNewDailyQuest();
    void CheckNewAchivements();

    bool isChanged = false;       // since the last save
    bool continuesFile = false;   // these quests are the stored ones, not stand-ins for an unreadable file
};
