#pragma once

#include <memory>

#include "game/core/singleton.h"
#include "game/screens/quests/legacy/quest_infor.h"

// Holds the quests of the old model and passes reports on to them. Its lists start empty.
class QuestMNG : public TSingleton<QuestMNG> {
public:
    using List = std::vector<std::unique_ptr<IQuestInfor>>;

    // Returns null for IAP, which has no quests.
    static std::unique_ptr<IQuestInfor> CreatePropertyQuest(QUEST_PROPER kind);
    // True while a quest is still valid. `storedDate` is decimal: 100 ns ticks since the year 1 in the low 62 bits.
    static bool CheckExpireQuest(QUEST_TYPE type, std::string_view storedDate);

    void ListenerUserKillEnemy() { ForEach(&IQuestInfor::UpdateQuestKillEnemy); }
    void ListenerUserPassLevel() { ForEach(&IQuestInfor::UpdateQuestPassLevel); }
    void ListenerUserRetry() { ForEach(&IQuestInfor::UpdateQuestUseTry); }
    void ListenerQuestOutGame(ACTION_OUTGAME action);

    List listDailyQuest, listWeekyQuest;

private:
    void ForEach(const std::function<void(IQuestInfor&)>& update);
    PROPERTIES(TSingleton)
};
