#pragma once

#include <array>

#include "game/pvp/league.h"
#include "game/services/online/country.h"

// What each side of a duel tells the other about its player.
struct OnlinePlayerInfor {
    static constexpr const char* className = "OnlinePlayerInfor";
    static constexpr int maxScore = 10'000'000;
    static constexpr int shipCount = 8;

    std::string playerName;
    std::string avatarID;
    Country countryCode{};
    int maxPower = 0, maxLevel = 0, maxZone = 0;
    int score = 0;             // in this match; includes the life bonus at its end
    int onlineAreaPoint = 0;   // league points
    RankingEnum onlineRank = RankingEnum::Iron;
    int onlineLeague = 0;   // place on the leaderboard; 0 if unknown
    int onlineCoin = 0;
    int life = 0;
    // The ship, as its id plus shipCount for each evolve step, and the two drones. -1 is none.
    std::array<int, 3> shipID{-1, -1, -1};
    int skinIndex = 0;
    RECORD(playerName, avatarID, countryCode, maxPower, maxLevel, maxZone, score, onlineAreaPoint, onlineRank,
           onlineLeague, onlineCoin, life, shipID, skinIndex)

    // This player's own record at the start of a match.
    static OnlinePlayerInfor OfLocalPlayer();
    std::string ToString() const { return playerName + ":" + std::to_string(maxPower); }
    bool operator==(const OnlinePlayerInfor&) const = default;
};

// In a room the record travels as the Base64 text of its bytes. Reading refuses values that no player can have.
Json WriteValue(const OnlinePlayerInfor& infor);
void ReadValue(const Json& from, OnlinePlayerInfor& infor, Reader& reader);
