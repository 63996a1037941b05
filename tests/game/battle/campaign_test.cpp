#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "harness/bot.h"

namespace {

struct Outcome {
    bool isWon = false;
    float seconds = 0;
    int wave = 0;
    std::string killer;
};

// Plays with the starter ship. Without `moves`, the bot idles during waves.
Outcome PlayLevel(int level, uint64_t seed, bool moves) {
    World world("SceneInGame", {.seed = seed, .level = level});
    const GameController& battle = *GameController::Instance();
    Bot player(world);
    Outcome outcome;
    while (outcome.seconds < 400 && !battle.isWinLevel() && !(battle.waveTiming && battle.playerShip->isDead)) {
        if (moves || !battle.waveTiming) player.Play();
        else world.Run(Bot::scanInterval);
        outcome.seconds += Bot::scanInterval;
    }
    outcome.isWon = battle.isWinLevel();
    outcome.wave = battle.currentWaveIndex + 1;
    if (!outcome.isWon) outcome.killer = Bot::DescribeNearestThreat();
    return outcome;
}

std::ostream& operator<<(std::ostream& out, const Outcome& outcome) {
    return out << (outcome.isWon ? "won" : "lost") << " after " << std::lround(outcome.seconds) << " s in wave "
               << outcome.wave << " " << outcome.killer << "\n";
}

// For tuning, CAMPAIGN_TRIES=20 prints 20 attempts at each of the first eight levels. By default the test plays the
// first level, a miniboss level and a boss level.
const char* const requestedTries = std::getenv("CAMPAIGN_TRIES");
const std::vector<int> levels = requestedTries ? std::vector{1, 2, 3, 4, 5, 6, 7, 8} : std::vector{1, 4, 8};

struct LongCampaignTest : testing::TestWithParam<int> {};

}   // namespace

TEST_P(LongCampaignTest, BotWinsAndIdlePlayerLoses) {
    const uint64_t tries = requestedTries ? std::stoull(requestedTries) : 3;
    std::ostringstream played, idled;
    int won = 0, lost = 0;
    for (uint64_t seed = 1; seed <= tries && (requestedTries || won == 0); ++seed) {
        Outcome outcome = PlayLevel(GetParam(), seed, true);
        played << outcome;
        if (!outcome.isWon) continue;
        ++won;
        EXPECT_GE(outcome.seconds, 110) << "level " << GetParam();
        EXPECT_LE(outcome.seconds, 240) << "level " << GetParam();
    }
    for (uint64_t seed = 1; seed <= tries && (requestedTries || lost == 0); ++seed) {
        Outcome outcome = PlayLevel(GetParam(), seed, false);
        idled << outcome;
        lost += !outcome.isWon;
    }
    EXPECT_GT(won, 0) << "level " << GetParam() << ":\n" << played.str();
    EXPECT_GT(lost, 0) << "level " << GetParam() << " without moving:\n" << idled.str();
    if (requestedTries)
        std::cout << "Level " << GetParam() << ":\n" << played.str() << "Standing still:\n" << idled.str();
}

INSTANTIATE_TEST_SUITE_P(, LongCampaignTest, testing::ValuesIn(levels));
