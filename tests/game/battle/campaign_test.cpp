#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "harness/modest_player.h"

namespace {

struct Outcome {
    bool isWon = false;
    float seconds = 0;
    int wave = 0;
    std::string killer;
};

// With the starter ship. One who stands still only touches the screen once.
Outcome PlayLevel(int level, uint64_t seed, bool moves) {
    World world("SceneInGame", {.seed = seed, .level = level});
    const GameController& battle = *GameController::Instance();
    ModestPlayer player(world);
    Outcome outcome;
    while (outcome.seconds < 400 && !battle.isWinLevel && !(battle.waveTiming && battle.playerShip->isDead)) {
        if (moves || !battle.waveTiming) player.Play();
        else world.Run(ModestPlayer::look);
        outcome.seconds += ModestPlayer::look;
    }
    outcome.isWon = battle.isWinLevel;
    outcome.wave = battle.currentWaveIndex + 1;
    if (!outcome.isWon) outcome.killer = ModestPlayer::Nearest();
    return outcome;
}

std::ostream& operator<<(std::ostream& out, const Outcome& outcome) {
    return out << (outcome.isWon ? "won" : "lost") << " after " << std::lround(outcome.seconds) << " s in wave "
               << outcome.wave << " " << outcome.killer << "\n";
}

// CAMPAIGN_TRIES=20 prints that many tries of each of the first eight levels, for those who tune them. Else there are a
// first level, one with a miniboss and one with a boss.
const char* const wanted = std::getenv("CAMPAIGN_TRIES");
const std::vector<int> levels = wanted ? std::vector{1, 2, 3, 4, 5, 6, 7, 8} : std::vector{1, 4, 8};

struct CampaignTest : testing::TestWithParam<int> {};

}   // namespace

TEST_P(CampaignTest, IsWonInAFewMinutesAndLostByStandingStill) {
    const uint64_t tries = wanted ? std::stoull(wanted) : 3;
    std::ostringstream played, stood;
    int won = 0, lost = 0;
    for (uint64_t seed = 1; seed <= tries && (wanted || won == 0); ++seed) {
        Outcome outcome = PlayLevel(GetParam(), seed, true);
        played << outcome;
        if (!outcome.isWon) continue;
        ++won;
        EXPECT_GE(outcome.seconds, 110) << "level " << GetParam();
        EXPECT_LE(outcome.seconds, 240) << "level " << GetParam();
    }
    for (uint64_t seed = 1; seed <= tries && (wanted || lost == 0); ++seed) {
        Outcome outcome = PlayLevel(GetParam(), seed, false);
        stood << outcome;
        lost += !outcome.isWon;
    }
    EXPECT_GT(won, 0) << "level " << GetParam() << ":\n" << played.str();
    EXPECT_GT(lost, 0) << "level " << GetParam() << " without moving:\n" << stood.str();
    if (wanted) std::cout << "Level " << GetParam() << ":\n" << played.str() << "Standing still:\n" << stood.str();
}

INSTANTIATE_TEST_SUITE_P(, CampaignTest, testing::ValuesIn(levels));
