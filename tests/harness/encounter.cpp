/*
 * Stages one boss fight with a bot or a motionless ship and judges the balance over several seeds.
 * Play finds the first wave that contains the enemy, starts the level there with the expected
 * ship, and steps the game until one side is beaten or 120 seconds pass. ExpectFairFight repeats
 * that with consecutive seeds, first moving, then still.
 */
#include "harness/encounter.h"

#include <gtest/gtest.h>

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/data/formula.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "harness/playthrough.h"

std::optional<float> Encounter::Play(uint64_t seed, bool moves, Bot::Skill skill) const {
    World world({}, {.seed = seed, .level = level});
    const GameData& data = *GameData::Instance();
    const auto& waves = (isHard ? data.hardLevels : data.levels).Find(level)->levelWaves;
    const auto wave = std::ranges::find_if(waves, [&](const auto& candidate) {
        return std::ranges::any_of(candidate.enemyBinds, [&](const auto& bind) { return bind.second == name; });
    });
    // The level must contain the enemy. Otherwise this is the number of waves, an index past the
    // last.
    Static::flags.firstWave = static_cast<int>(wave - waves.begin());
    GiveExpectedShip(isHard ? Formula::GetCampaignLevelOfHardLevel(level) : level);
    world.LoadScene(isHard ? "SceneHardMode" : "SceneInGame");
    const GameController& battle = *GameController::Instance();
    EXPECT_TRUE(world.RunUntil([&] { return !battle.Enemies().empty(); }, 30));
    // The expectation above only records a failure, so this return keeps `front` from being called
    // on an empty list.
    if (battle.Enemies().empty()) return {};
    battle.playerShip->ChangeShipPower(gunUpgrades);

    const Ref<BaseEnemy> boss = battle.Enemies().front();
    world.Run(Random(seed).Float(0, 1));   // or fights without random attacks would all be the same
    Bot player(world, skill);
    // A ship that is dead when the loop checks has lost, even if the boss fell in the same
    // interval.
    for (float seconds = 0; seconds < 120 && !battle.playerShip->isDead; seconds += skill.scanInterval) {
        if (boss->IsBeaten()) return seconds;
        if (moves) player.Play();
        else world.Run(skill.scanInterval);
    }
    if (moves && std::getenv("FIGHT_DETAILS"))
        std::cout << name << " won in phase " << boss->PhaseIndex() + 1 << " by " << player.NearestThreat() << "\n";
    return {};
}

void Encounter::ExpectFairFight(float minSeconds, float maxSeconds) const {
    const char *const requestedTries = std::getenv("FIGHT_TRIES"), *const requestedSeed = std::getenv("FIGHT_SEED");
    const uint64_t tries = requestedTries ? std::stoull(requestedTries) : 16;
    const uint64_t firstSeed = requestedSeed ? std::stoull(requestedSeed) : 1;
    const Bot::Skill skill = std::getenv("FIGHT_SLOW") ? Bot::slow : Bot::modest;
    for (bool moves : {true, false}) {
        // By default four wins and one loss are enough. With 20 requested tries, both rounds want
        // (20 + 1) / 2 = 10.
        const uint64_t wanted = requestedTries ? (tries + 1) / 2 : moves ? 4 : 1;
        std::string lengths;
        uint64_t asExpected = 0;
        for (uint64_t attempt = 0; attempt < tries && (requestedTries || asExpected < wanted); ++attempt) {
            const std::optional<float> seconds = Play(firstSeed + attempt, moves, skill);
            // An empty optional compares less than any number, so a loss never passes
            // `minSeconds`.
            asExpected += moves ? seconds >= minSeconds && seconds <= maxSeconds : !seconds;
            lengths += " " + std::to_string(std::lround(seconds.value_or(0)));
        }
        EXPECT_GE(asExpected, wanted) << lengths;
        if (requestedTries)
            std::cout << name << (isHard ? " (hard)" : "") << (moves ? " moving:" : " still:") << lengths << "\n";
    }
}
