#pragma once

#include "game/pvp/online_game_data.h"
#include "platform/base/random.h"

// The computer pilot who steps in when no player is found. It plays no battle: once a second it moves its score, lives
// and power in answer to the player's score, which keeps the match close. What it shows swings around that score, so
// that the lead changes hands; the swing is over before the match ends.
class SimulatedOpponent {
public:
    // Chooses a pilot for the player's league, and makes it the opponent.
    static void Choose(OnlineGameData& match, Random& random);

    SimulatedOpponent(OnlinePlayerProperties& self, int strength, Random random)
        : self(self), strength(strength), random(random) {}

    // `seconds` is the time since the scene started, including any in which the game was suspended.
    void Tick(float seconds, int playerScore, bool hasEnemies);

private:
    int Draw(int from, int to) { return random.Int(from, to + 1); }
    void DecideLives(float seconds);
    void FollowScore(int playerScore);
    void ShowScore(float seconds);

    OnlinePlayerProperties& self;
    int strength;   // percent
    Random random;
    int score = 0, lastPlayerScore = 0;
    int swing = 0, swingTarget = 0;   // points
    float lastTickTime = 0, lastPowerTime = 0;
    std::array<bool, OnlineGameData::Online_Live> isLifeDecided{};
};
