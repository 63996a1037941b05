#pragma once

#include <array>
#include <string>

#include "platform/base/clock.h"

// The length of a session, a run or a visit to a screen, in whole seconds.
struct VisitTime {
    int start = 0, duration = 0;

    static VisitTime Begin() { return {.start = Clock::Seconds()}; }
    void End() { duration = Clock::Seconds() - start; }
};

// What AnalyticDataCollector has counted. A screen's group is reset on entry and stays readable after the exit.
struct AnalyticsCounters {
    struct Games {
        int played = 0, won = 0, lost = 0;
    };
    struct Session {
        VisitTime time;
        int goldEarned = 0, gemsEarned = 0, goldSpent = 0, gemsSpent = 0;
        int goldRewarded = 0, goldCollected = 0, gemsRewarded = 0, stars = 0;   // from levels
        int goldSpendings = 0, gemSpendings = 0, upgrades = 0;
        int singleOpenings = 0, fiveOpenings = 0;   // of loot boxes
        std::array<int, 5> videos{};                // by ViewVideoSource
        Games campaign, hard;
        int endlessPlayed = 0;
    } session;
    struct Endless {
        VisitTime time;
        int startWave = 1, deadWave = 1, wavesPassed = 0, enemiesKilled = 0;
        int rewardGold = 0, rewardGems = 0, rewardPieces = 0;
    } endless;
    struct Hangar {
        VisitTime time;
        int upgrades = 0, unlocks = 0, evolves = 0, trainingsLearned = 0;
        int goldSpent = 0, gemsSpent = 0, piecesSpent = 0;
    } hangar;
    struct Map {
        VisitTime time;
        int goldSpent = 0, levelPicks = 0, popupCloses = 0, endlessPicks = 0, bossPicks = 0, eventPicks = 0;
    } map;
    struct Shop {
        VisitTime time;
        int goldAtEntry = 0, gemsAtEntry = 0, goldAtExit = 0, gemsAtExit = 0;
        std::string selected, purchased, cancelled;   // product ids, each followed by a comma
    } shop;
    struct Home {
        VisitTime time;
        int swipes = 0;
    } home;
    struct Quests {
        VisitTime time;
        int goldClaimed = 0, gemsClaimed = 0, dailyFinished = 0, weeklyFinished = 0;
    } quests;
    struct Gacha {
        VisitTime time;
        int boxesOpened = 0, gemsSpent = 0, freeOpenings = 0, videoOpenings = 0, paidOpenings = 0;
        int normalItems = 0, rareItems = 0, epicItems = 0, gold = 0, gems = 0;
    } gacha;
    VisitTime settings, profile, shipView;
};
