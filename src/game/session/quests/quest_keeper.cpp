#include "game/session/quests/quest_keeper.h"

#include "game/data/upcalls.h"
#include "game/session/quests/quest_data_collection.h"

BIND_UPCALL(loadQuests, [] {
    auto quests = std::make_shared<QuestKeeper>();
    quests->LoadData();
    return quests;
})
BIND_UPCALL(countUpgradeForQuests, [] { QuestDataCollection::Instance().Upgrade2Times(); })
