#pragma once

#include "game/pvp/online_game_data.h"
#include "platform/base/random.h"

// The computer pilot who steps in when no player is found. It plays no battle: once a second it moves its score, lives
// and power in answer to the player's score. It stays just ahead, so the lives left decide the match.
class SimulatedOpponent {
public:
    // Chooses one of the pilots for this league, and makes it the opponent.
    static void Choose(OnlineGameData& match, RankingEnum league, Random& random);

    SimulatedOpponent(OnlinePlayerProperties& self, int strength, Random random)
        : self(self), strength(strength), random(random) {}

    // `seconds` is the time since the scene started, including any in which the game was suspended.
    void Tick(float seconds, int playerScore, bool hasEnemies);

private:
    int Draw(int from, int to) { return random.Int(from, to + 1); }
    void DecideLives(float seconds);
    void FollowScore(int playerScore);

    OnlinePlayerProperties& self;
    int strength;   // percent
    Random random;
    int lastPlayerScore = 0;
    float lastTickTime = 0, lastPowerTime = 0;
    std::array<bool, OnlineGameData::Online_Live> isLifeDecided{};
};
