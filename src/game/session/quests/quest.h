#pragma once

#include <string>

#include "game/session/quests/quest_conditions.h"

// One daily quest or achievement, as stored. It has several levels, each with a target and a reward; the save counts
// how many were claimed. Progress beyond a target counts towards the next one.
struct IQuest {
    static constexpr int waveTimeLimit = 26;   // s, for PASS_WAVE_WITH_TIME

    // Starts at the first level.
    static IQuest Create(const QuestCondition& condition);

    const QuestCondition& Condition() const { return *QuestCondition::Find(strCondition); }
    bool IsKind(QUEST_TYPE2 kind) const { return Condition().kind == kind; }
    bool CanClaim() const { return isFinish && !isFinishAll; }
    float Fraction() const;
    std::string RequirementText() const;
    std::string ProgressText() const;   // "12/50"; never beyond the target

    // Returns whether the event concerns this quest.
    bool Count(EventID event, float value);
    // Finishes the level if its target is reached.
    void CheckStatus();
    // Leaves a finished level. Returns false if it was the last one.
    bool UpdateNewLevelContent();

    float curProgress = 0, sumValQuest = 0;   // the level's target
    float valTarget = 0;                      // the ship, for RANDOM_SHIP
    float conditionVal = 0;                   // unused
    bool isFinish = false;                    // the target is reached
    std::string description, name;            // text keys
    int levelQuest = 0;                       // unused
    std::string strCondition, strTypeQuest;
    ITEM_NAME reward = ITEM_NAME::GOLD_SMALL_AMOUNT;
    float sumReward = 0;
    bool questFinishViewed = false;   // the quest screen has shown that it can be claimed
    bool isFinishAll = false;         // every level is claimed

    RECORD(curProgress, sumValQuest, valTarget, conditionVal, isFinish, description, name, levelQuest, strCondition,
           strTypeQuest, reward, sumReward, questFinishViewed, isFinishAll)

private:
    void GetContent();
};
