/*
 * Lets a bot play whole campaign levels and judges the figures it brings back. An Attempt
 * describes the level, ship, skill and seed; PlayLevel turns it into a Playthrough, and Tries
 * averages several of these over successive seeds. Some tests assert limits on length, shots and
 * outcome, while others print tables for tuning and are skipped unless environment variables ask
 * for them. Levels come from a short text form that the tests and their names share.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "game/battle/modes/game_controller.h"
#include "harness/playthrough.h"
#include "platform/base/random.h"

namespace {

using Wave = Playthrough::Wave;

// Counts on CRYO being the last ship and on the values running from 0 without gaps; a ship added
// after it would be left out.
constexpr int shipCount = static_cast<int>(SHIP_NAME::CRYO) + 1;

// The figures of several tries at one level.
struct Tries {
    // Must not be empty when figures are asked for: they divide by its size or read its first
    // element.
    std::vector<Playthrough> all;

    // `value` is a member or a function of a Playthrough.
    float Mean(auto value) const {
        // Flags count as 0 or 1, so the mean of a flag is a share: three wins in four tries give
        // 0.75.
        float sum = 0;
        for (const Playthrough& one : all) sum += static_cast<float>(std::invoke(value, one));
        return sum / static_cast<float>(all.size());
    }
    float Max(auto value) const { return std::invoke(value, std::ranges::max(all, {}, value)); }
    // A ratio of means, not a mean of ratios, so tries with a larger whole weigh more: 1 of 10 and
    // 30 of 30 give 77.5 %, not 55 %. An empty whole yields 0 instead of a division by zero.
    float Percent(auto part, auto whole) const { return Mean(whole) > 0 ? 100 * Mean(part) / Mean(whole) : 0; }
    float WaveMean(size_t index, auto value) const {
        // Every try needs a wave at this index, as there is no bounds check.
        return Mean([&](const Playthrough& one) { return std::invoke(value, one.waves[index]); });
    }
    // The mean number on screen, from Wave::shotSeconds or Wave::enemySeconds.
    float OnScreen(float Wave::*integral) const {
        // The integrals add up seconds over objects, so dividing by the playing time gives a mean
        // count: ten shots of 5 s each in a level of 100 s make 0.5.
        float sum = 0;
        for (size_t index = 0; index < all.front().waves.size(); ++index) sum += WaveMean(index, integral);
        return sum / Mean(&Playthrough::seconds);
    }
};

Tries Play(Attempt attempt, int count) {
    Tries tries;
    // `attempt` is a copy, so the caller's seed stays as it was. Try n runs with the first seed
    // plus n - 1.
    for (; count > 0; --count, ++attempt.seed) tries.all.push_back(PlayLevel(attempt));
    return tries;
}

std::string Setting(const char* name, const char* fallback) {
    const char* value = std::getenv(name);
    // The fallback is for an unset variable; one that is set but empty yields an empty string.
    return value ? value : fallback;
}

// "1-8,12,h1-16" lists campaign levels 1 to 8 and 12, and all hard levels.
std::vector<Attempt> ParseLevels(const std::string& text) {
    std::vector<Attempt> levels;
    std::istringstream ranges(text);
    for (std::string range; std::getline(ranges, range, ',');) {
        const bool isHard = range.starts_with('h');
        // `isHard` converts to 1 and skips the "h". std::stoi stops at the dash, so "h1-16" gives
        // 1 here and 16 below. Text without a number throws, and a reversed range such as "5-2"
        // adds nothing.
        const int first = std::stoi(range.substr(isHard));
        const int last = range.find('-') == std::string::npos ? first : std::stoi(range.substr(range.find('-') + 1));
        for (int level = first; level <= last; ++level) levels.push_back({.level = level, .isHard = isHard});
    }
    return levels;
}

std::string NameOf(const Attempt& attempt) { return (attempt.isHard ? "h" : "") + std::to_string(attempt.level); }

// Saves a still eight seconds into each wave, which is the middle of a common one.
std::function<void(World&)> StillsOf(const Attempt& attempt) {
    // The closure keeps `saved` between calls, so later frames of the same wave are passed over. A
    // wave that ends within eight seconds leaves no still.
    return [name = "level-" + NameOf(attempt), saved = 0](World& world) mutable {
        const GameController& battle = *GameController::Instance();
        if (!battle.waveTiming || battle.waveTimer < 8 || battle.WaveNumber() <= saved) return;
        saved = battle.WaveNumber();
        world.SaveScreenshot(name + "-wave-" + std::to_string(saved));
    };
}

// The columns line up with the widths in PrintRow, so change both together.
constexpr const char* tableHeader =
    "level  won hits time star three shots enemies calm longest shield kills rocks coins gold taken  waves (* timed, ! "
    "fight)\n"
    "         %         s    %     %                  %       s      %           %                %  s\n";

void PrintRow(const Attempt& attempt, const Tries& tries) {
    using P = Playthrough;
    std::printf("%c%-4d %4.0f %4.1f %4.0f %4.0f %5.0f %5.1f %7.1f %4.0f %7.1f %6.0f %5.0f %5.0f %5.0f %4.0f %5.0f ",
                attempt.isHard ? 'h' : ' ', attempt.level, 100 * tries.Mean(&P::IsWon), tries.Mean(&P::hits),
                tries.Mean(&P::seconds), 100 * tries.Mean(&P::hasTimeStar), 100 * tries.Mean(&P::HasThreeStars),
                tries.OnScreen(&Wave::shotSeconds), tries.OnScreen(&Wave::enemySeconds),
                tries.Percent(&P::calmSeconds, &P::seconds), tries.Max(&P::longestCalm),
                tries.Percent(&P::shieldedSeconds, &P::seconds), tries.Mean(&P::kills),
                tries.Percent(&P::rocksBroken, &P::rocks), tries.Mean(&P::coins), tries.Mean(&P::goldCollected),
                tries.Percent(&P::goldCollected, &P::levelGold));
    // Names and marks come from the first try, the seconds from the mean of all. A fight's mark
    // takes precedence over a timed wave's.
    for (size_t index = 0; const Wave& wave : tries.all.front().waves) {
        std::printf(" %.0f%s", tries.WaveMean(index++, &Wave::seconds), wave.isFight ? "!" : wave.isTimed ? "*" : "");
    }
    std::printf("\n");
}

void PrintDetails(const Tries& tries) {
    for (size_t index = 0; const Wave& wave : tries.all.front().waves) {
        // The pause belongs to the span, as shots and enemies are averaged over both. With 18 s, a
        // pause of 2 s and 60 shot seconds, the row shows 3.0 shots. The minimum of 1 s keeps the
        // division sound for an empty wave.
        const float seconds = tries.WaveMean(index, &Wave::seconds),
                    span = std::max(seconds + tries.WaveMean(index, &Wave::pause), 1.0f);
        std::printf(
            "        wave %zu %-24s %4.1f s, %4.1f shots, %4.1f enemies, %.2f deaths, calm up to %.1f s, "
            "%.2f late, up to %.0f shots\n",
            index + 1, wave.formation.c_str(), seconds, tries.WaveMean(index, &Wave::shotSeconds) / span,
            tries.WaveMean(index, &Wave::enemySeconds) / span, tries.WaveMean(index, &Wave::deaths),
            tries.Max([&](const Playthrough& one) { return one.waves[index].longestCalm; }),
            tries.WaveMean(index, &Wave::isLate), tries.WaveMean(index, &Wave::mostShots));
        ++index;
    }
    std::map<std::string, int> deaths;
    for (const Playthrough& one : tries.all) {
        for (const std::string& cause : one.deaths) ++deaths[cause];
    }
    for (const auto& [cause, count] : deaths) std::printf("        %d died in %s\n", count, cause.c_str());
}

struct LongCampaignTest : testing::TestWithParam<int> {};
struct LongEveryLevelTest : testing::TestWithParam<Attempt> {};

}   // namespace

TEST_P(LongCampaignTest, IsFullAndFairAndIdlePlayerLoses) {
    const int level = GetParam();
    // Plays seeds up to 3 and stops at the first try that fits, so one lucky or unlucky seed
    // doesn't decide the test.
    auto anyOfThree = [&](Attempt attempt, auto isAsExpected) {
        for (attempt.level = level; attempt.seed <= 3; ++attempt.seed) {
            if (isAsExpected(PlayLevel(attempt))) return true;
        }
        return false;
    };
    Tries won;
    ASSERT_TRUE(anyOfThree({.skill = Bot::slow, .revives = false}, [&](const Playthrough& one) {
        // The search ends with the winning try, so the limits below judge that one and not a lost
        // one.
        won.all = {one};
        return one.IsWon();
    }));
    EXPECT_GE(won.Mean(&Playthrough::seconds), level == 1 ? 70 : 100);
    EXPECT_LE(won.Mean(&Playthrough::seconds), 240);
    EXPECT_GE(won.OnScreen(&Wave::shotSeconds), level == 1 ? 0.5f : 2);
    // An empty skill means a player that does nothing; a single loss is enough.
    EXPECT_TRUE(anyOfThree({.skill = {}, .revives = false}, [](const Playthrough& one) { return !one.IsWon(); }));
}

// The first level, a miniboss level and a boss level.
INSTANTIATE_TEST_SUITE_P(, LongCampaignTest, testing::Values(1, 4, 8));

// The ships take turns. The player is revived where it dies, and a logged error fails the test. All levels
// take two CPU minutes, so only ./check asks for them.
TEST_P(LongEveryLevelTest, IsPlayedToItsVictory) {
    Attempt attempt = GetParam();
    attempt.skill = Bot::slow;
    // Level 1 gets ship 0, and after the last ship the turn returns to the first.
    attempt.ship = static_cast<SHIP_NAME>((attempt.level - 1) % shipCount);
    const Playthrough played = PlayLevel(attempt);
    EXPECT_TRUE(played.isFinished);
    for (const Wave& wave : played.waves) EXPECT_LT(wave.seconds, wave.isFight ? 180 : 60) << wave.formation;
}

// The variable is read when the tests are registered, so it must be set before the program starts.
// The names go into test names, which allow no dash or space.
INSTANTIATE_TEST_SUITE_P(, LongEveryLevelTest, testing::ValuesIn(ParseLevels(Setting("PLAYED_LEVELS", "h3"))),
                         [](const auto& row) { return NameOf(row.param); });

// Otherwise every new spark or sound would change the outcome of all seeded battles.
TEST(LongCampaign, BattleDoesNotDependOnCosmeticRandomNumbers) {
    Attempt attempt{.level = 3, .skill = Bot::slow};
    const Playthrough first = PlayLevel(attempt);
    // The additional draws shift the cosmetic sequence. If gameplay used it, the shots would
    // differ, hence the exact comparison of floats below.
    attempt.watch = [](World&) { Random::cosmetic.Chance(0.5f); };
    const Playthrough second = PlayLevel(attempt);
    for (size_t index = 0; const Wave& wave : first.waves)
        ASSERT_EQ(wave.shotSeconds, second.waves[index++].shotSeconds) << wave.formation;
}

// Prints for each ship the try at which the modest player first wins without a revive, and first does so with three stars.
TEST(LongCampaign, EveryShipWinsWithThreeStars) {
    constexpr int maxTries = 20;
    const std::string levels = Setting("SHIP_LEVELS", "");
    if (levels.empty()) GTEST_SKIP() << "set SHIP_LEVELS";
    for (Attempt attempt : ParseLevels(levels)) {
        std::printf("%-4s", NameOf(attempt).c_str());
        attempt.revives = false;
        for (int ship = 0; ship < shipCount; ++ship) {
            attempt.ship = static_cast<SHIP_NAME>(ship);
            // Every ship starts from the same seed, so that their results can be compared.
            attempt.seed = std::stoull(Setting("CAMPAIGN_SEED", "1"));
            // 0 stands for not reached. The loop ends with the first three stars, so "3/7" means a
            // first win at try 3 and three stars at try 7.
            int won = 0, threeStars = 0;
            for (int count = 1; count <= maxTries && threeStars == 0; ++count, ++attempt.seed) {
                const Playthrough played = PlayLevel(attempt);
                if (played.IsWon() && won == 0) won = count;
                if (played.HasThreeStars()) threeStars = count;
            }
            std::printf(" %2d/%-2d", won, threeStars);
            EXPECT_GT(threeStars, 0) << "level " << NameOf(attempt) << ", ship " << ship;
        }
        std::printf("\n");
        std::fflush(stdout);
    }
}

// The tuning run: prints a row of means for each level. tools/levels/README.md explains its settings and columns.
TEST(LongCampaign, TuningRun) {
    const int count = std::stoi(Setting("CAMPAIGN_TRIES", "0"));
    if (count == 0) GTEST_SKIP() << "set CAMPAIGN_TRIES";
    const std::map<std::string, std::optional<Bot::Skill>> players{
        {"modest", Bot::modest}, {"slow", Bot::slow}, {"aimless", Bot::aimless}, {"still", {}}};
    std::printf("%s", tableHeader);
    for (Attempt attempt : ParseLevels(Setting("CAMPAIGN_LEVELS", "1-8"))) {
        attempt.seed = std::stoull(Setting("CAMPAIGN_SEED", "1"));
        // An unknown player name throws here instead of falling back to another skill.
        attempt.skill = players.at(Setting("CAMPAIGN_PLAYER", "modest"));
        attempt.ship = static_cast<SHIP_NAME>(std::stoi(Setting("CAMPAIGN_SHIP", "0")));
        // The setting counts waves from 1, the attempt from 0.
        attempt.firstWave = std::stoi(Setting("CAMPAIGN_WAVE", "1")) - 1;
        if (std::getenv("SCREENSHOTS")) attempt.watch = StillsOf(attempt);
        const Tries tries = Play(attempt, count);
        PrintRow(attempt, tries);
        if (std::getenv("CAMPAIGN_DETAILS")) PrintDetails(tries);
        std::fflush(stdout);
        // The mean is 1 only if every try finished; one stuck try in five gives 0.8.
        EXPECT_EQ(tries.Mean(&Playthrough::isFinished), 1) << "level " << attempt.level << " is stuck";
    }
}
