/*
 * Fills the text with a random finished daily quest, or a finished achievement if there is none,
 * then writes out any unsaved quest progress.
 */
#include "game/session/quests/quest_in_game.h"

#include "game/session/check_live_time.h"
#include "platform/base/random.h"

bool QuestInGame::SetContent() {
    std::vector<const IQuest*> finished = CheckLiveTime::Instance().GetFinishDailyQuestInGame();
    if (finished.empty()) finished = CheckLiveTime::Instance().GetFinishAchivementsQuestInGame();
    if (finished.empty()) return false;
    questRequire->text = Random::cosmetic.Pick(finished)->RequirementText();
    Quests().SaveIfChanged();
    return true;
}

COMPONENT(QuestInGame)
