/*
 * Moves a quest through its levels: events change the progress, a reached target sets isFinish,
 * and a claim leads on to the next level. Create and UpdateNewLevelContent both load a level
 * through GetContent, and Count ends in CheckStatus, which decides whether the level is finished.
 * The number of claimed levels is kept in the save, not in the quest, so it has to be updated
 * before GetContent is called.
 */
#include "game/session/quests/quest.h"

#include "game/core/ui_localization.h"
#include "game/data/config/ui_config.h"
#include "game/data/game_data.h"
#include "platform/base/random.h"

namespace {

constexpr int goldPerChapter = 125, levelsPerChapter = 8;   // an achievement's gold grows with the campaign
constexpr int shipCount = 8;

const IQuestConfig& Config() { return UIConfig::Instance().GetQuestConfig(); }

int GoldBonus() {
    // Integer division raises the bonus in steps: levels 1 to 8 give 0, 9 to 16 give 125, and
    // level 17 gives 250.
    return goldPerChapter * (std::max(Save().GetCurrentLevelUnlockProgression() - 1, 0) / levelsPerChapter);
}

}   // namespace

IQuest IQuest::Create(const QuestCondition& condition) {
    IQuest quest;
    quest.strCondition = condition.name;
    quest.strTypeQuest = EnumName(condition.kind);
    Save().ResetCountFinishQuest(quest.strTypeQuest, quest.strCondition);
    quest.GetContent();
    if (condition.seed) {
        quest.curProgress = static_cast<float>(condition.seed(Save()));
        quest.CheckStatus();
    }
    return quest;
}

void IQuest::GetContent() {
    const QuestCondition& condition = Condition();
    name = condition.titleKey;
    description = condition.requirementKey ? condition.requirementKey : condition.titleKey;
    if (condition.rule == QuestCondition::Rule::CountWithShip)
        valTarget = static_cast<float>(Random::gameplay.Int(0, shipCount));
    const QuestReward* level = Config().GetRewardQuest(strTypeQuest, strCondition);
    if (!level) return LogError("The quest " + strCondition + " has no levels");
    sumValQuest = level->sumValQuest;
    reward = level->itemReward;
    sumReward = level->sumReward;
    if (condition.IsAchievement() && reward == ITEM_NAME::GOLD_SMALL_AMOUNT)
        sumReward += static_cast<float>(GoldBonus());
}

// isFinish is tested first because a finished video quest has already had its target subtracted
// from its progress.
float IQuest::Fraction() const { return isFinish || curProgress >= sumValQuest ? 1 : curProgress / sumValQuest; }

std::string IQuest::RequirementText() const {
    float number = Condition().event == EventID::NOTI_PASS_WAVE_WITH_TIME ? waveTimeLimit : sumValQuest;
    return UILocalization::GetLocalizedValue(description, number, EnumName(static_cast<SHIP_NAME>(valTarget)));
}

std::string IQuest::ProgressText() const {
    return FormatText("{0}/{1}", {isFinish ? sumValQuest : std::min(curProgress, sumValQuest), sumValQuest});
}

bool IQuest::Count(EventID event, float value) {
    using enum QuestCondition::Rule;
    const QuestCondition& condition = Condition();
    if (condition.event != event) return false;
    switch (condition.rule) {
        case Count: ++curProgress; break;
        case Add: curProgress += value; break;
        case Set: curProgress = value; break;
        case CountWithShip: curProgress += value == valTarget; break;
        // The win must already be in the save when the event arrives, since a first win is
        // recognised by a count of 1.
        case CountFirstWin: curProgress += Save().GetLevelWinTime(static_cast<int>(value)) == 1; break;
    }
    CheckStatus();
    return true;
}

void IQuest::CheckStatus() {
    if (isFinish || curProgress < sumValQuest) return;
    isFinish = true;
    // With a target of 5, a progress of 5 drops to 0. Other kinds keep theirs, so 12 against a
    // target of 10 enters the next level as 12.
    if (IsKind(QUEST_TYPE2::ADS)) curProgress -= sumValQuest;   // each level needs its own videos
}

bool IQuest::UpdateNewLevelContent() {
    Save().CountFinishQuest(strTypeQuest, strCondition);
    isFinishAll = !Config().IsHasNextLevelQuest(strTypeQuest, strCondition);
    if (isFinishAll) return false;
    GetContent();
    isFinish = questFinishViewed = false;
    // isFinish has to be cleared before this call, or CheckStatus would return at once. Progress
    // carried over may finish the new level immediately.
    CheckStatus();
    return true;
}
