#pragma once

#include "game/data/names.h"
#include "harness/bot.h"

// Selects a ship at the level and form that the economy model gives a normal player at a campaign level.
void GiveExpectedShip(int campaignLevel, SHIP_NAME ship = SHIP_NAME::VALIANT);

// One try at a level with the expected ship.
struct Attempt {
    int level = 1;
    bool isHard = false;
    uint64_t seed = 1;
    std::optional<Bot::Skill> skill = Bot::modest;   // none: stands still during waves
    SHIP_NAME ship = SHIP_NAME::VALIANT;
    int firstWave = 0;                        // an index; the ship starts a later wave with full guns
    bool revives = true;                      // plays on after a death, so that the figures cover the whole level
    std::function<void(World&)> watch = {};   // called after each of the player's moves
};

// What happened in an attempt. Times are in seconds.
struct Playthrough {
    struct Wave {
        std::string formation;
        bool isFight = false;   // a boss or miniboss
        bool isTimed = false;
        float seconds = 0, pause = 0;              // until its last enemy is gone, and from then to the next wave
        float shotSeconds = 0, enemySeconds = 0;   // the numbers on screen, integrated over time
        float longestCalm = 0;                     // of those that end in this wave
        int mostShots = 0;                         // on screen at once
        int deaths = 0;
        bool isLate = false;   // cost the time star
    };

    bool IsWon() const { return isFinished && deaths.empty(); }
    bool HasThreeStars() const { return isFinished && hasTimeStar && hasHoarderStar; }

    bool isFinished = false;   // reached the victory, with or without revives
    bool hasTimeStar = false, hasHoarderStar = false;
    std::vector<Wave> waves;
    std::vector<std::string> deaths;   // the wave and likely cause of each
    int hits = 0;                      // deaths and broken shields
    float seconds = 0;                 // from the first wave's start to the last one's end
    float calmSeconds = 0,
          longestCalm = 0;   // with nothing to dodge; the longest leaves out the first level's first wave
    float shieldedSeconds = 0;
    int kills = 0, rocks = 0, rocksBroken = 0;
    int coins = 0;                          // dropped
    int levelGold = 0, goldCollected = 0;   // of what the level holds for coins, and what the ship picked up
};

Playthrough PlayLevel(const Attempt& attempt);
