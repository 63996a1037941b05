#pragma once

#include <array>

#include "game/core/singleton.h"

// A player as the leaderboards and profile cards show them.
struct UserProfile {
    std::string id;
    int pvpScore = 0;
    std::string name;
    int level = 0;   // in the campaign
    int stars = 0, endless = 0;
    std::string country, avatar;
    // The rest is known only of the player's own profile. The three lists are parallel.
    std::vector<int> ships, list_ship_evolve, list_ship_level;
    int lv_gun_upgrade = 0, lv_overload = 0, lv_shield = 0, lv_missile = 0, lv_wealth = 0, lv_drone = 0;
    int level_hard = 0;
    int rank = 0;   // on its board, from 1; 0 if unknown

    bool operator==(const UserProfile&) const = default;
    RECORD(id, pvpScore, name, level, stars, endless, country, avatar, ships, list_ship_evolve, list_ship_level,
           lv_gun_upgrade, lv_overload, lv_shield, lv_missile, lv_wealth, lv_drone, level_hard)
};

struct ReadLeaderboardResponse {
    int status = 0;
    std::vector<UserProfile> records;   // best first
    std::string rank;                   // the player's, from 1; empty until a read has found them
    RECORD(status, records, rank)
};

// "Country" is the board around the player.
enum class BoardKind { Global, Country, GlobalPvP, CountryPvP };

// The latest successful read of each leaderboard, and the player's own profile.
class LeaderboardStatic : public TSingleton<LeaderboardStatic> {
public:
    static constexpr int MAX_LEADERBOARD = 50;   // entries on a board

    static ReadLeaderboardResponse& Get(BoardKind kind) { return Instance().boards[static_cast<size_t>(kind)]; }
    // Refills the player's own profile from the save, and returns it.
    static const UserProfile& SetMyDataLeaderboard();

private:
    std::array<ReadLeaderboardResponse, 4> boards;
    UserProfile myUserProfile;
    PROPERTIES(TSingleton<LeaderboardStatic>)
};
