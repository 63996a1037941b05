#pragma once

#include "game/screens/quests/legacy/quest_mng.h"
#include "game/ui/singleton_layer.h"

// The old quest tab, for developers: one blank row for each quest of the old model.
class UIQuestController : public SingletonLayer<UIQuestController> {
public:
    void ShowDaily() { ShowList(*g_quest1, *g_quest2, QuestMNG::Instance().listDailyQuest); }
    void ShowWeekly() { ShowList(*g_quest2, *g_quest1, QuestMNG::Instance().listWeekyQuest); }

    void Start() override { ShowDaily(); }

private:
    static void ShowList(Node& shown, Node& hidden, const QuestMNG::List& quests) {
        shown.SetActive(true);
        hidden.SetActive(false);
        while (shown.ChildCount() < quests.size()) Instantiate("UI/Kit/Panel", &shown);
    }

    Node *g_quest1 = nullptr, *g_quest2 = nullptr;
    METHODS(ShowDaily, ShowWeekly)
    PROPERTIES(SingletonLayer, g_quest1, g_quest2)
};
