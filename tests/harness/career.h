#pragma once

#include <map>

#include "harness/bot.h"

// A scripted player's days on one profile, through the game's own rules and without paying. Like the normal player of
// tools/economy/model.py, it flies the starter ship, watches one video a day for a box, and uses no drones, boosters or
// training. It accepts only free revives, and plays the hard levels after the campaign.
class Career {
public:
    struct Battle {
        int level = 1;
        bool isHard = false;
        bool isFirstTry = false;
        float powerRatio = 1;   // the ship's power over the power that the level is balanced for
        bool isWon = false;
        int revives = 0;
        bool hasTimeStar = false, hasHoarderStar = false;
        float coinShare = 0;   // the fraction of the level's coin gold that was collected, without the gold boost
    };

    Career(World& world, Bot::Skill skill) : world(world), skill(skill) {}

    // Starts the next day, and after each battle claims and spends what it can.
    void PlayDay(int battleCount);
    static bool IsComplete();   // every level is won, the hard ones too

    int day = 0;
    std::vector<Battle> battles;
    std::map<std::string, int> goldEarned;   // by source
    int goldSpent = 0, boxesOpened = 0;

private:
    static Battle ChooseBattle();
    void Fight(Battle& battle);
    void VisitMenus();
    void OpenBoxes();
    void ImproveShips();
    // Books the gold that `action` brings in.
    void Earn(const std::string& source, const std::function<void()>& action);

    World& world;
    const Bot::Skill skill;
};
