#pragma once

#include <cstdint>
#include <optional>

#include "harness/bot.h"

// A boss or miniboss in its level, against the ship that the balance assumes there.
struct Encounter {
    const char* name;
    int level;
    int gunUpgrades = 4;   // collected earlier in the level
    bool isHard = false;   // `level` is a hard level

    // Returns the fight's length in seconds if it is won. Without `moves` the ship stands still.
    std::optional<float> Play(uint64_t seed, bool moves, Bot::Skill skill = Bot::modest) const;

    // Expects that the bot wins at least 4 of 16 tries within these times, and that a ship which stands still can lose.
    //
    // For tuning, FIGHT_TRIES=20 prints the lengths of 20 attempts, with 0 for a loss, and expects half of them to be
    // such wins. FIGHT_SEED sets the first seed, FIGHT_SLOW=1 lets the slow player fight, and FIGHT_DETAILS=1 prints
    // the phase and the likely cause of each loss.
    void ExpectFairFight(float minSeconds, float maxSeconds) const;
};
