/*
 * Creates quests of the old model, checks their dates and hands reports to the daily list and then
 * the weekly one.
 */
#include "game/screens/quests/legacy/quest_mng.h"

#include <charconv>

#include "platform/base/clock.h"

std::unique_ptr<IQuestInfor> QuestMNG::CreatePropertyQuest(QUEST_PROPER kind) {
    if (kind == QUEST_PROPER::INGAME) return std::make_unique<GQuestInGame>();
    if (kind == QUEST_PROPER::OUTGAME) return std::make_unique<GQuestOutGame>();
    return nullptr;
}

bool QuestMNG::CheckExpireQuest(QUEST_TYPE type, std::string_view storedDate) {
    // The mask drops the top two bits, which are not part of the tick count.
    // 621,355,968,000,000,000 ticks come to 62,135,596,800 s, which is 1970.
    constexpr int64_t tickMask = (int64_t{1} << 62) - 1, ticksPerSecond = 10'000'000,
                      secondsBefore1970 = 62'135'596'800;
    int64_t stored = 0;
    // Text that is not a number leaves 0, a date so old that the quest counts as expired.
    std::from_chars(storedDate.data(), storedDate.data() + storedDate.size(), stored);
    int64_t age = Clock::Seconds() - ((stored & tickMask) / ticksPerSecond - secondsBefore1970);
    return age < (type == QUEST_TYPE::DAILY_QUEST ? 1 : 7) * Clock::secondsPerDay;
}

void QuestMNG::ListenerQuestOutGame(ACTION_OUTGAME action) {
    ForEach([action](IQuestInfor& quest) { quest.UpdateQuestOutGame(action); });
}

void QuestMNG::ForEach(const std::function<void(IQuestInfor&)>& update) {
    for (const List* list : {&listDailyQuest, &listWeekyQuest}) {
        // Entries must not be null, so a null from CreatePropertyQuest must stay out of the lists.
        for (const auto& quest : *list) update(*quest);
    }
}

COMPONENT(QuestMNG)
