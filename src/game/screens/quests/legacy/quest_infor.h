#pragma once

#include <functional>
#include <string>

#include "game/data/names.h"

// The quest model that QuestKeeper replaced. The game creates none of these quests; only the old wheel reports to it.

enum class QUEST_TYPE { DAILY_QUEST, WEEKLY_QUEST };
enum class QUEST_PROPER { INGAME, OUTGAME, IAP };
enum class ACTION_INGAME { KILL_ENEMY, PASS_LEVEL };
enum class ACTION_OUTGAME { LOGIN, EVOLVE, SHARE, GACHA };

// A quest made from one of four templates of its kind.
class IQuestInfor {
public:
    static constexpr int SUM_ACTION = 4;   // templates per kind
    static constexpr int default_value = -1;

    virtual ~IQuestInfor() = default;

    // Set the type and the level first. An unknown id does nothing.
    void InitQuest(int id);
    std::string GetCurrentProgress() const;

    virtual void UpdateQuestOutGame(ACTION_OUTGAME) {}
    virtual void UpdateQuestKillEnemy() {}
    virtual void UpdateQuestUseTry() {}
    virtual void UpdateQuestPassLevel() {}

    QUEST_TYPE questType = QUEST_TYPE::DAILY_QUEST;
    int idQuest = default_value, levelQuest = 1;
    std::string name, desc;
    int progress = 0, curProgress = 0;   // the target, and the count so far
    ITEM_NAME reward = ITEM_NAME::GOLD_SMALL_AMOUNT;
    int sumReward = 1000;
    bool isDone = false;
    std::function<void()> action;   // leads to where the quest can be done

protected:
    virtual void SetUp() = 0;
    // Scales the target for a weekly quest and fills in "{0}" with it and "{1}" with `detail`.
    void Describe(const char* title, const char* text, int target, int detail = 0);
    void Advance();
};

// Templates: kill enemies, kill them with one ship, pass a level, pass it without a retry.
class GQuestInGame : public IQuestInfor {
public:
    void UpdateQuestKillEnemy() override;
    void UpdateQuestUseTry() override { useRetry |= !canRetry; }
    void UpdateQuestPassLevel() override;

private:
    void SetUp() override;

    ACTION_INGAME actInGame = ACTION_INGAME::KILL_ENEMY;
    int targetShip = default_value, targetLevel = default_value;
    bool canRetry = true, useRetry = false;
};

// Templates: log in, share, open a loot box, evolve a ship.
class GQuestOutGame : public IQuestInfor {
public:
    void UpdateQuestOutGame(ACTION_OUTGAME done) override;

private:
    void SetUp() override;

    ACTION_OUTGAME actOutGame = ACTION_OUTGAME::LOGIN;
};
