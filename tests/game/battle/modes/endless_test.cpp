/*
 * Checks endless mode from the wave generator alone up to runs of many minutes flown by a bot. The
 * generator tests fix the script and the wave type, load waves by number and compare them with the
 * tables in GameData. The battle tests load a scene, wait for waveTiming and then steer the
 * running controller by clearing waves, losing the ship or pressing popup buttons.
 * PassWaves(world, n) leaves wave n + 1 of the run in progress, which the expected numbers build
 * on. The long tests gather figures on memory, wave times and deaths, and some of them depend on
 * environment variables.
 */
#include <malloc.h>

#include <set>

#include "game/battle/effects/bg_in_game.h"
#include "game/battle/enemies/base_enemy.h"
#include "game/battle/hud/ui_navi_in_game.h"
#include "game/battle/modes/endless_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/data/config/ui_config.h"
#include "game/data/formula.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/screens/results/battle_popups.h"
#include "game/ui/screen_preview.h"
#include "harness/playthrough.h"
#include "platform/base/clock.h"

namespace {

// Looked up on each call instead of being kept, so that it still finds the right controller after
// a test has loaded the scene again. The result is dereferenced at once, so an endless battle has
// to be loaded.
EndlessController& Battle() { return *Scene::Find<EndlessController>(); }

// The lambda ignores the script and the random source it is given, so each wave gets the same
// script and type. What the generator still draws by itself comes from Random(1), and the fixed
// seed makes those draws repeatable. LoadData comes first because the generator reads the tables.
WaveGenerator GeneratorOf(WaveType type, BehaviorScript script = BehaviorScript::MixedBalance) {
    GameData::Instance()->LoadData();
    return {[=](BehaviorScript, Random&) { return WaveGenerator::Choice{script, type}; }, Random(1)};
}

// Removes each wave's enemies as soon as it starts, and returns when the wave after the last one has started.
void PassWaves(World& world, int count) {
    // With a count of 0 the loop is skipped and only the last wait is left, which is how tests
    // wait for the first wave. A failed ASSERT leaves just this helper, so the calling test goes
    // on after it.
    auto hasStarted = [] { return Battle().waveTiming; };
    for (int wave = 0; wave < count; ++wave) {
        ASSERT_TRUE(world.RunUntil(hasStarted, 10));
        Battle().ClearAllEnemyCheckWaveEnd();
    }
    ASSERT_TRUE(world.RunUntil(hasStarted, 10));
}

void WaitForScene(World& world, const std::string& scene) {
    // The name is compared only after the full 2.5 s, so the scene must have been reached by then
    // and still be the current one.
    world.Run(2.5f);
    ASSERT_EQ(Scene::SceneName(), scene);
}

// A hit on an invulnerable ship would not lead to the offer, so the flag is cleared first. It
// returns half a second into ReviveOffer, when callers go on to use the popup.
void LoseShip(World& world) {
    Battle().playerShip->invulnerable = false;
    Battle().playerShip->ShipGetHit();
    ASSERT_TRUE(world.RunUntil([] { return Battle().State() == BattleState::ReviveOffer; }, 5));
    world.Run(0.5f);
}

}   // namespace

// Counts the Free formations that are not in testing, then draws exactly that many waves. The set
// drops duplicates, so it reaches the count only if no formation came twice within the round. The
// second round shows that the whole stock is dealt again after it has run out.
TEST(WaveGenerator, DealsEveryFormationOnceBeforeRepeating) {
    World world;
    WaveGenerator generator = GeneratorOf(WaveType::Free, BehaviorScript::FreeWave);
    auto count = static_cast<size_t>(std::ranges::count_if(GameData::Instance()->formations, [](const auto& row) {
        return row.second.waveType == WaveType::Free && !row.second.inTesting;
    }));
    for (int round = 0; round < 2; ++round) {
        std::set<std::string> names;
        for (size_t wave = 0; wave < count; ++wave) names.insert(generator.LoadWave(1).formationName);
        EXPECT_EQ(names.size(), count);
    }
}

TEST(WaveGenerator, UsesOnlyFinishedEnemies) {
    World world;
    using enum WaveType;
    for (WaveType type : {Formation, Free, Boss, MiniBoss, Elite, Meteor, Stalk}) {
        WaveGenerator generator = GeneratorOf(type);
        // Forty waves of each type give the generator many draws, as one unfinished enemy in a
        // rarely chosen place could slip through a short sample.
        for (int number = 1; number <= 40; ++number) {
            GameWave wave = generator.LoadWave(number);
            EXPECT_EQ(wave.waveType, type);
            // The formation is looked up by the name that the wave reports, so an enemy that was
            // left out while loading shows up as a smaller count.
            EXPECT_EQ(wave.enemies.size(), GameData::Instance()->formations.Find(wave.formationName)->enemyList.size());
            for (const Enemy& enemy : wave.enemies) {
                EXPECT_FALSE(enemy.developing) << enemy.enemyName;
            }
        }
    }
}

TEST(WaveGenerator, ScalesStrengthAndSpacesHoarders) {
    World world;
    WaveGenerator generator = GeneratorOf(WaveType::Formation);
    std::vector<GameWave> waves;
    for (int number = 1; number <= 60; ++number) waves.push_back(generator.LoadWave(number));

    // Index 10 holds wave 11, since the numbers start at 1. Dividing by the health in the table
    // leaves only the factor that the wave number adds, about 4.39 here.
    const Enemy& enemy = waves[10].enemies.front();
    EXPECT_NEAR(enemy.baseHP / GameData::Instance()->enemies.Find(enemy.enemyName)->baseHP, 4.393f, 0.01f);
    // Dividing by the wave's own mobBehavior takes out the general rise in difficulty and leaves
    // the swing around it: 0.65 in wave 6, 1 in wave 7 and 1.35 in wave 10.
    auto aggression = [&](size_t number) {
        return waves[number - 1].mobDifficult.difficulty / waves[number - 1].waveDifficult.mobBehavior;
    };
    EXPECT_NEAR(aggression(6), 0.65f, 0.001f);
    EXPECT_NEAR(aggression(7), 1, 0.001f);
    EXPECT_NEAR(aggression(10), 1.35f, 0.001f);

    auto hasHoarder = [](const GameWave& wave) { return wave.hoarderGold > 0; };
    EXPECT_GT(std::ranges::count_if(waves, hasHoarder), 4);
    // Starts at index 1 because each wave is compared with the one before it. No two neighbours
    // may both have a hoarder, and a wave has either hoarder gold or wave gold, never both and
    // never neither.
    for (size_t index = 1; index < waves.size(); ++index) {
        EXPECT_FALSE(hasHoarder(waves[index]) && hasHoarder(waves[index - 1]));
        EXPECT_NE(hasHoarder(waves[index]), waves[index].waveGold > 0);
    }
}

TEST(WaveGenerator, MixesTheEnemiesOfLateWaves) {
    World world;
    WaveGenerator generator = GeneratorOf(WaveType::Formation);
    std::map<std::string, int> counts;
    int all = 0;
    for (int number = 21; number <= 80; ++number) {
        for (const Enemy& enemy : generator.LoadWave(number).enemies) {
            ++counts[enemy.enemyName];
            ++all;
        }
    }
    // No single enemy may make up half of those seen in waves 21 to 80. The division is an integer
    // one, so with 301 enemies the limit is 150.
    for (const auto& [name, count] : counts) EXPECT_LT(count, all / 2) << name;
}

TEST(WaveGenerator, SurvivesMissingContent) {
    World world;
    GameData& data = *GameData::Instance();
    data.LoadData();
    // Walks over a copy of the table, because removing rows from the table being iterated could
    // invalidate the loop's position.
    for (const auto& [name, formation] : Table(data.formations)) {
        if (formation.waveType == WaveType::Meteor) data.formations.Remove(name);
    }
    data.enemies.Remove("Dragonling");

    world.ExpectError("no formation for a generated wave of type Meteor");
    // GeneratorOf calls LoadData again, so the rows removed above have to stay removed through
    // that call. With no Meteor formation left, the generator must fall back to a wave of type
    // Formation that still has behaviours.
    GameWave standIn = GeneratorOf(WaveType::Meteor, BehaviorScript::AsteroidWave).LoadWave(1);
    EXPECT_EQ(standIn.waveType, WaveType::Formation);
    EXPECT_FALSE(standIn.behaviorTypes.empty());

    world.ExpectError("EndlessError: F:free-");
    WaveGenerator generator = GeneratorOf(WaveType::Free);
    for (int number = 1; number <= 9; ++number) {
        // With the Dragonling's row gone, the free waves must still load, and an Abandon has to
        // stand in every place.
        for (const Enemy& enemy : generator.LoadWave(number).enemies) EXPECT_EQ(enemy.enemyName, "Abandon");
    }
}

TEST(Endless, BossesFollowTheRunAndDifficultyFollowsTheShip) {
    World world;
    GiveExpectedShip(71);
    world.LoadScene("SceneEndless");
    PassWaves(world, 0);
    // The starting number depends on the ship, so the strong ship of level 71 begins above 1. The
    // loop below counts waves from the start of the run: if start were 9, the mini boss of wave 5
    // would carry number 13.
    const int start = Battle().WaveNumber();
    EXPECT_GT(start, 1);
    BehaviorScript lastScript = BehaviorScript::BossWave;
    int map = BGInGame::Instance()->CurrentMapId();
    // PassWaves sits in the loop's increment, so the checks see wave 1 before anything is cleared.
    // Sixteen waves cover mini bosses in 5 and 15, the boss in 10 and the map changes in 6, 11 and
    // 16.
    for (int wave = 1; wave <= 16; ++wave, PassWaves(world, 1)) {
        const GameWave& current = Battle().CurrentGameWave();
        EXPECT_EQ(Battle().WaveNumber(), start + wave - 1);
        EXPECT_EQ(Static::flags.seedRandomWaveMeteorNew, Battle().WaveNumber());
        EXPECT_EQ(current.waveType == WaveType::MiniBoss, wave % 10 == 5);
        EXPECT_EQ(current.waveType == WaveType::Boss, wave % 10 == 0);
        // Two waves in a row must differ in script, except in a fight (wave % 5 == 0) and in the
        // wave after it (wave % 5 == 1).
        EXPECT_TRUE(wave % 5 == 0 || wave % 5 == 1 || current.behaviorScript != lastScript);
        lastScript = current.behaviorScript;
        // exchange stores the new map and returns the old one, so the next line compares this
        // wave's map with that of the wave before.
        int lastMap = std::exchange(map, BGInGame::Instance()->CurrentMapId());
        EXPECT_EQ(map != lastMap, wave > 1 && wave % 5 == 1) << "wave " << wave;
    }
}

TEST(Endless, IsPlayedRevivedLostLeftAndPlayedAgainFromHome) {
    World world;
    ScreenPreview{.levelsWon = 13}.Prepare();
    Save().AddFreeRevive(1);
    world.LoadScene("HomeScene");
    world.Run(1);
    world.Tap("Endless");
    world.Run(1);
    world.Tap(Scene::Find("EndlessPage")->Child("Start"));
    WaitForScene(world, "SceneEndless");

    // Passing two waves leaves the third in progress. That is why the revive must resume in wave
    // 3, and why 3 is stored as the best although only two waves were cleared.
    PassWaves(world, 2);
    LoseShip(world);
    Scene::Find<PopupDieCountDown>()->Revive_OnClick();
    world.Run(2);
    EXPECT_EQ(Battle().State(), BattleState::Fighting);
    EXPECT_EQ(Battle().WaveNumber(), 3);
    LoseShip(world);
    world.Run(10);   // the offer runs out
    EXPECT_EQ(Battle().State(), BattleState::Lost);
    EXPECT_EQ(Save().GetHighestEndlessPassedWave(), 3);
    EXPECT_TRUE(Scene::Find("UICanvas")->Child("GameOver/Frame/Record")->IsActive());

    world.Tap(Scene::Find("GameOver")->Child("Frame/Buttons/Retry"));
    WaitForScene(world, "SceneEndless");
    // The second run also ends in wave 3. It ties with the stored best, so the record sign must
    // stay hidden and the home page must still show 3.
    PassWaves(world, 2);
    UINaviInGame::Instance()->ShowPopupMenu();
    world.Run(0.5f);
    world.Tap(Scene::Find("Pause")->Child("Frame/Leave"));
    world.Run(4.5f);
    EXPECT_FALSE(Scene::Find("UICanvas")->Child("GameOver/Frame/Record")->IsActive()) << "equal is no record";
    world.Tap(Scene::Find("GameOver")->Child("Frame/Buttons/Home"));
    WaitForScene(world, "HomeScene");
    EXPECT_EQ(UIPlayerInfor::Instance()->curModePlay, MODE_PLAY::ENDLESS);
    EXPECT_EQ(Scene::Find("EndlessPage")->Child("Top/Best")->Get<Text>()->text, "Best wave: 3");
}

TEST(Endless, OnlyTheFirstButtonDecidesWhereThePlayerGoes) {
    World world;
    ScreenPreview{.levelsWon = 13}.Prepare();
    world.LoadScene("SceneEndless");
    PassWaves(world, 0);
    Battle().LeaveBattle();
    // No time passes between the two buttons, so both arrive before the scene has changed. The
    // play tab at the end shows that Upgrade, which came second, had no effect.
    Scene::Find<BattlePopups>()->OnBack();
    Scene::Find<PopupGameOverEndless>()->Upgrade_OnClick();
    WaitForScene(world, "HomeScene");
    EXPECT_EQ(UIPlayerInfor::Instance()->curTab, TAB_TYPE::TAB_PLAY);
}

TEST(Endless, MilestonesPayOnceADayEvenIfTheRevealIsSkipped) {
    World world;
    // Adds up the three kinds, so the checks hold whichever booster a milestone gives.
    auto boosters = [] {
        return Save().BoosterGunCount() + Save().BoosterShieldCount() + Save().BoosterOverloadCount();
    };
    // Returns the gold and the boosters gained.
    auto run = [&](int waves) {
        std::pair before{static_cast<int>(Save().Gold()), boosters()};
        world.LoadScene("SceneEndless");
        PassWaves(world, waves);
        // Sets the gold picked up to a known amount, so whatever a run earns beyond 7 comes from
        // milestones. OnBack follows LeaveBattle at once, which skips the reveal.
        Battle().collectedGold = 7;
        Battle().LeaveBattle();
        Scene::Find<BattlePopups>()->OnBack();
        WaitForScene(world, "HomeScene");
        return std::pair{static_cast<int>(Save().Gold()) - before.first, boosters() - before.second};
    };
    EXPECT_EQ(run(4), std::pair(7, 0));
    // Five waves reach the first milestone: 800 gold on top of the 7. The run of ten on the same
    // day adds only the booster of the second milestone, as the first has been paid. After a day
    // has passed, five waves pay 800 again.
    EXPECT_EQ(run(5), std::pair(807, 0));
    EXPECT_EQ(run(10), std::pair(7, 1));
    Clock::Advance(Clock::secondsPerDay);
    EXPECT_EQ(run(5), std::pair(807, 0));
    EXPECT_EQ(Save().GetHighestEndlessPassedWave(), 11);

    // The sixth still pays a player who took the first five while there were no more.
    EXPECT_EQ(UIConfig::Instance().GetEndlessConfig().GetListReward().size(), EndlessRewardTracking::milestoneCount);
    Save().SaveEndlessRewardTimeReceived(5);
    const int boxes = Save().GetNumberSupplyBox();
    // The second number is the total of boxes won so far, not the gain of that run. Wave 24 is one
    // short, 25 wins the box, and a second 25 on the same day leaves the total at 1.
    for (auto [waves, won] : {std::pair{24, 0}, {25, 1}, {25, 1}}) {
        EXPECT_EQ(run(waves), std::pair(7, 0));
        EXPECT_EQ(Save().GetNumberSupplyBox(), boxes + won);
    }
}

// Health outgrows any real ship, so the test's ship gains levels as fast. It still has to shoot every enemy.
// Runs for ten minutes of game time, or for thirty if ENDLESS_TRIES is set.
TEST(LongEndless, NeverSticksAndStaysFlat) {
    const float duration = std::getenv("ENDLESS_TRIES") ? 1800 : 600, maxWaveTime = 120;   // s
    World world("SceneEndless");
    Bot bot(world);
    int wave = 1;
    std::set<WaveType> types;
    std::pair<size_t, size_t> peaks[2];   // nodes and heap bytes, in each half
    for (float time = 0; time < duration; time += Bot::scanInterval) {
        // Set again on each pass, so that the ship stays protected even if the battle clears the
        // flag in between.
        Battle().playerShip->invulnerable = true;
        bot.Play();
        types.insert(Battle().CurrentGameWave().waveType);
        // A wave that cannot be finished, for instance because an enemy is out of reach, shows up
        // as a timer that keeps growing. The message names its formation.
        ASSERT_LT(Battle().waveTimer, maxWaveTime) << Battle().CurrentGameWave().formationName;
        // exchange returns the number from the pass before and stores the new one. The body
        // therefore runs only when the number has changed, and the formula already gets the new
        // wave.
        if (std::exchange(wave, Battle().WaveNumber()) != Battle().WaveNumber()) {
            Battle().playerShip->ChangeShipLevel(static_cast<int>(12 * Formula::GetEndLessMobHp(wave)));
        }
        // The comparison serves as the index: false, or 0, for the first half and true, or 1, for
        // the second. In a run of 600 s the second entry starts after 300 s.
        auto& [nodes, heap] = peaks[time > duration / 2];
        nodes = std::max(nodes, Scene::NodeCount());
        heap = std::max(heap, mallinfo2().uordblks);
    }
    RecordProperty("waves", Battle().WavesPassed());
    RecordProperty("nodes", testing::PrintToString(std::pair(peaks[0].first, peaks[1].first)));
    RecordProperty("heap", testing::PrintToString(std::pair(peaks[0].second, peaks[1].second)));
    EXPECT_EQ(types.size(), 7u);
    // A leak would raise the peak of the second half above that of the first. With a first peak of
    // 1000 nodes, the second has to stay below 1150.
    EXPECT_LT(peaks[1].first, peaks[0].first * 1.15);
    EXPECT_LT(peaks[1].second, peaks[0].second * 1.15);
}

namespace {

// One wave of a run, or the sum of several.
struct WaveFigures {
    // shotSeconds and diverSeconds add up count times time: ten shots in the air for half a second
    // add 5. Print divides them by the seconds, which gives the average number present at once.
    float waves = 0, seconds = 0, shotSeconds = 0, diverSeconds = 0;
    float hits = 0;   // deaths and broken shields

    void operator+=(const WaveFigures& other) {
        waves += other.waves, seconds += other.seconds, hits += other.hits;
        shotSeconds += other.shotSeconds, diverSeconds += other.diverSeconds;
    }
    void Print(const std::string& label) const {
        std::printf("  %-28s %3.0f waves of %5.1f s, %4.1f shots, %3.1f divers, %4.2f hits a wave\n", label.c_str(),
                    waves, seconds / waves, shotSeconds / seconds, diverSeconds / seconds, hits / waves);
    }
};

struct RunFigures {
    // The key comes from integer division, (number - 1) / 5 * 5 + 1, so waves 6 to 10 share key 6.
    // The bosses and other fights are kept apart, as they would distort the means of the common
    // waves.
    std::map<int, WaveFigures> common, fights;   // by the first wave number of each five
    std::vector<float> lengths, firstLives;      // s
    std::vector<float> waves;                    // passed by each run
};

// Having the behaviour is not enough: it must also be busy, which is when isFree() is false. An
// enemy without it gives false before the iterator is read.
bool IsDiving(const BaseEnemy* enemy) {
    auto dive = enemy->behaviors.find(BehaviorType::Dive);
    return dive != enemy->behaviors.end() && !dive->second->isFree();
}

// Plays until the bot has used all its revives.
void PlayRun(int campaignLevel, uint64_t seed, RunFigures& figures) {
    World world({}, {.seed = seed});
    GiveExpectedShip(campaignLevel);
    Save().AddFreeRevive(UINaviInGame::maxRevives);
    world.LoadScene("SceneEndless");
    PassWaves(world, 0);
    Bot bot(world, std::getenv("ENDLESS_SLOW") ? Bot::slow : Bot::modest);
    const std::string name = "endless-" + std::to_string(campaignLevel) + "-" + std::to_string(seed) + "-";
    int deaths = 0;
    bool wasShieldHit = false;
    // With n revives the ship can die n + 1 times, hence <=. Each pass of this loop plays one
    // wave, and the inner loop ends when the number changes or the last life is gone.
    while (deaths <= UINaviInGame::maxRevives) {
        const int number = Battle().WaveNumber();
        // Copied, because the controller has moved on to the next wave by the time the type and
        // the names are used below.
        const GameWave wave = Battle().CurrentGameWave();
        WaveFigures played{.waves = 1};
        for (bool wantsStill = std::getenv("SCREENSHOTS");
             Battle().WaveNumber() == number && deaths <= UINaviInGame::maxRevives;) {
            ASSERT_LT(Time::Now(), 3600) << "the run doesn't end";
            const float start = Time::Now();
            bot.Play();
            // The pauses between waves count as 0, so the means describe only the time in which a
            // wave is running.
            const float elapsed = Battle().waveTiming ? Time::Now() - start : 0;
            played.seconds += elapsed;
            played.shotSeconds += elapsed * static_cast<float>(Battle().EnemyBullets().size());
            played.diverSeconds += elapsed * static_cast<float>(std::ranges::count_if(Battle().Enemies(), IsDiving));
            // Counts the moment a shield breaks, not the time it stays broken. exchange gives the
            // state before this step, and wasShieldHit then holds the new one.
            played.hits += !std::exchange(wasShieldHit, Battle().playerShip->shieldHit) && wasShieldHit;
            if (played.seconds > 7 && std::exchange(wantsStill, false))
                world.SaveScreenshot(name + std::to_string(number));
            // Only a step that ended in a death goes on from here. The increment below lets just
            // the first death record its time, and after the last one no revive is pressed.
            if (Battle().State() == BattleState::Fighting) continue;
            ++played.hits;
            if (std::getenv("ENDLESS_DETAILS")) std::cout << "  died near " << bot.NearestThreat() << "\n";
            if (deaths++ == 0) figures.firstLives.push_back(Time::Now());
            world.Run(0.1f);
            if (deaths <= UINaviInGame::maxRevives) Scene::Find<PopupDieCountDown>()->Revive_OnClick();
        }
        (IsFight(wave.waveType) ? figures.fights : figures.common)[(number - 1) / 5 * 5 + 1] += played;
        if (std::getenv("ENDLESS_DETAILS")) {
            played.Print(name + std::to_string(number) + " " + wave.formationName + " " + wave.enemies[0].enemyName +
                         " " + std::string(EnumName(wave.behaviorScript)));
        }
    }
    figures.lengths.push_back(Time::Now());
    figures.waves.push_back(static_cast<float>(Battle().WavesPassed()));
}

// Returns the median.
float PrintSorted(const char* label, std::vector<float>& values) {
    std::ranges::sort(values);
    std::cout << "  " << label << ":";
    for (float each : values) std::cout << " " << std::lround(each);
    std::cout << "\n";
    return values[values.size() / 2];
}

}   // namespace

// For tuning, ENDLESS_TRIES=20 plays 20 runs with each of three ships and prints their waves and lengths, and the means for
// each five waves. ENDLESS_LEVEL=30 plays only the ship of that campaign level, ENDLESS_SEED sets the first seed,
// ENDLESS_SLOW=1 lets the slow player fly, ENDLESS_DETAILS=1 prints every wave and SCREENSHOTS=1 saves a still of it.
TEST(LongEndless, RunLength) {
    const char *const tries = std::getenv("ENDLESS_TRIES"), *const seed = std::getenv("ENDLESS_SEED");
    // GTEST_SKIP returns from the test, so tries is not null below.
    if (!tries) GTEST_SKIP() << "set ENDLESS_TRIES";
    uint64_t nextSeed = seed ? std::stoull(seed) : 1;
    const char* level = std::getenv("ENDLESS_LEVEL");
    for (int campaignLevel : level ? std::vector{std::stoi(level)} : std::vector{16, 50, 104}) {
        std::cout << "ship of level " << campaignLevel << "\n";
        RunFigures figures;
        // The seed keeps rising from ship to ship, so no two runs share one. With 20 tries from
        // seed 1, the three ships get 1 to 20, 21 to 40 and 41 to 60.
        for (int run = 0; run < std::stoi(tries); ++run) PlayRun(campaignLevel, nextSeed++, figures);
        for (const auto& [first, sum] : figures.common) sum.Print("four waves from " + std::to_string(first));
        for (const auto& [first, sum] : figures.fights) sum.Print("fight in wave " + std::to_string(first + 4));
        PrintSorted("waves passed", figures.waves);
        PrintSorted("first life (s)", figures.firstLives);
        EXPECT_NEAR(PrintSorted("run (s)", figures.lengths), 420, 180) << "the median run should last 4 to 10 minutes";
    }
}
