#pragma once

#include "game/screens/home/tab_screen.h"
#include "game/screens/quests/item_quest.h"
#include "platform/ui/scroll_view.h"
#include "platform/ui/toggle.h"

enum class QUEST_TAB { TAB_DAILY, TAB_WEEKLY };   // the second holds the achievements

// The quest tab: daily quests and achievements, with what can be claimed on top.
class IQuestMNG : public TabScreen<IQuestMNG> {
public:
    void SwitchTab(QUEST_TAB tab);
    void ShowDaily() { SwitchTab(QUEST_TAB::TAB_DAILY); }
    void ShowAchievements() { SwitchTab(QUEST_TAB::TAB_WEEKLY); }
    void UpdateUI();
    // Leaves the rows where they are until the reward's effect has played.
    void RefreshAfterClaim();

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Coroutine SlideRowsAfterEffect();
    std::vector<const IQuest*> SortedQuests() const;
    void SetViewed();

    QUEST_TAB curTab = QUEST_TAB::TAB_DAILY;
    std::vector<ItemQuest*> rows;   // from top to bottom
    CoroutineHandle pendingRefresh;

    ScrollView* list = nullptr;
    Toggle *btnDailyQuest = nullptr, *btnWeekQuest = nullptr;
    Node *dailyDot = nullptr, *achievementDot = nullptr, *txtNotiEmtry = nullptr;

    METHODS(ShowDaily, ShowAchievements)
    PROPERTIES(TabScreen, list, btnDailyQuest, btnWeekQuest, dailyDot, achievementDot, txtNotiEmtry)
};
