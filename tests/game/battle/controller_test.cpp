/*
 * Checks the controller's arithmetic on small levels built in code: ratings, difficulty, gold,
 * evolution, progress and the fail score. A subclass opens the protected members, and a fixture
 * supplies a world, a formation of three slots and a bare controller. Tests either load a list of
 * waves and read the results, or set the fields that a calculation reads and call it directly.
 * Expected values are worked out by hand from the inputs.
 */
#include "game/battle/modes/game_controller.h"

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/waves/wave_builder.h"
#include "game/core/player_prefs_c.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "harness/world.h"

namespace {

// Exposes GameController's calculations without a scene.
class TestController : public GameController {
public:
    using GameController::coolRatingCount;
    using GameController::dynamicDifBonusMod;
    using GameController::enemies;
    using GameController::greatRatingCount;
    using GameController::levelFailScore;
    using GameController::LoadEnemyByDifficult;
    using GameController::Progress;
    using GameController::waveLists;

    // Loads a level made of the given waves, each a row of three enemies.
    void Load(std::vector<LevelWave> waves, int hoarders = 0) {
        // The waves must name a formation that the data knows; the fixture registers "Row" for
        // this.
        currentLevel = {.levelWaves = std::move(waves), .levelNumber = 10, .hoarderCount = hoarders};
        LoadEnemyByDifficult(10);
    }
    PROPERTIES(GameController)
};

LevelWave Wave(WaveType type = WaveType::Formation, const std::string& enemy = "Worker1") {
    return {.formationName = "Row", .enemyBinds = {{0, enemy}}, .waveType = type};
}

struct ControllerTest : testing::Test {
    ControllerTest() {
        Formation row{.columnCount = 3, .formationName = "Row"};
        for (const char* slotId : {"0.0", "0.1", "0.2"})
            row.enemyList.push_back({.enemyPath = {{0, 3}}, .slotId = slotId});
        data.formations.Add("Row", row);
    }
    // Declared first because members are initialized in this order: the data and the controller's
    // node below are obtained with the world in place.
    World world;
    GameData& data = *GameData::Instance();
    TestController& battle = *Node::Create("Battle")->Add<TestController>();
};

TEST_F(ControllerTest, RatesWavesByTime) {
    // Timed waves rate 1 up to 15 s, 2 up to 22 s and 3 beyond. Waves without a time limit, and
    // boss, miniboss and meteor waves, rate 1 even after 90 s.
    const struct {
        WaveType type;
        bool timeLimiting;
        float seconds;
        int rating;
    } cases[] = {
        {WaveType::Formation, true, 15, 1}, {WaveType::Formation, true, 15.5f, 2}, {WaveType::Formation, true, 22, 2},
        {WaveType::Elite, true, 22.5f, 3},  {WaveType::Formation, false, 90, 1},   {WaveType::Boss, true, 90, 1},
        {WaveType::MiniBoss, true, 90, 1},  {WaveType::Meteor, true, 90, 1},
    };
    int great = 0, cool = 0;
    for (const auto& [type, timeLimiting, seconds, rating] : cases) {
        battle.waveLists = {{.waveType = type, .timeLimiting = timeLimiting}};
        // Accumulate per frame like the real timer: rounding makes the sum slightly exceed 15 s.
        battle.waveTimer = 0;
        // Half a frame of margin keeps rounding in `left` from adding a frame too many.
        for (float left = seconds; left > Time::frame / 2; left -= Time::frame) battle.waveTimer += Time::frame;
        EXPECT_EQ(battle.StopWaveTiming(), rating) << seconds;
        // The counters accumulate over the cases. A rating of 1 raises both, 2 only the cool one
        // and 3 neither, so they end at 5 and 7.
        EXPECT_EQ(battle.greatRatingCount, great += rating == 1);
        EXPECT_EQ(battle.coolRatingCount, cool += rating <= 2);
    }
}

TEST_F(ControllerTest, WaveDifficultyCurve) {
    data.difficultScaling.baseMod = 0.8f;
    data.difficultScaling.maxMod = 1.3f;
    data.difficultScaling.modChange = 0.2f;
    battle.Load(std::vector<LevelWave>(10, Wave()));
    // The curve climbs from 0.8 in steps of 0.2 and turns at 1.2, since 1.4 would exceed the
    // maximum of 1.3. The last three waves leave this zigzag for 0.65, 0.85 and 1.
    const float expected[] = {0.8f, 1, 1.2f, 1, 0.8f, 1, 1.2f, 0.65f, 0.85f, 1};
    for (size_t index = 0; index < 10; ++index) {
        // Each wave is 15 % harder than the one before, apart from the curve. Dividing by this and
        // by the boss difficulty leaves the curve alone.
        float growth = std::pow(1.15f, static_cast<float>(index));
        EXPECT_NEAR(battle.waveLists[index].waveDifficult.difficulty / battle.bossDifficult / growth, expected[index],
                    0.001f);
    }
    // From first to last wave, growth gives 1.15^9, about 3.5, and the curve 1 / 0.8, together
    // about 4.4; the factor 4 leaves some margin.
    EXPECT_GT(battle.waveLists[9].enemies[0].baseHP, battle.waveLists[0].enemies[0].baseHP * 4);
}

TEST_F(ControllerTest, DistributesGoldAndHoarders) {
    Prefab::Add("Prefabs/Enemies/Umpire", Json::Parse(R"({ "BaseEnemy": {} })"));
    // A boss wave weighs 3 and any other 1, so two common waves and a boss total 5.
    const struct {
        std::vector<LevelWave> waves;
        int hoarders, placed;
        float lastWeight, totalWeight;
    } cases[] = {
        {{Wave(), Wave(), Wave()}, 0, 0, 1, 3},
        {{Wave(), Wave(), Wave(WaveType::Boss)}, 2, 2, 3, 5},
        {{Wave(WaveType::Boss)}, 0, 0, 3, 3},
        // Only the first wave can hold a hoarder: the others have no common enemy or move too fast.
        {{Wave(), Wave(WaveType::Elite, "Umpire"), Wave(WaveType::Meteor)}, 2, 1, 1, 3},
    };
    for (const auto& [waves, hoarders, placed, lastWeight, totalWeight] : cases) {
        battle.Load(waves, hoarders);
        EXPECT_EQ(battle.totalHoarder, placed);
        float pool = 700 + 0.3f * battle.bossDifficult;
        EXPECT_EQ(battle.currentLevel.levelReward, static_cast<int>(pool * 0.6f));
        // Of the pool, 60 % is the level's reward and 40 % drops as coins. Each hoarder asked for
        // takes 15 % of the coins, or 6 % of the pool, even if no wave can hold it: the last case
        // deducts two shares but places one. With two hoarders, 28 % of the pool remains for the
        // waves.
        float coins = pool * 0.4f * (1 - 0.15f * static_cast<float>(hoarders)), sum = 0;
        int found = 0;
        for (const GameWave& wave : battle.waveLists) {
            sum += wave.waveGold;
            found += wave.hoarderGold > 0;
            if (wave.hoarderGold > 0) EXPECT_NEAR(wave.hoarderGold, pool * 0.06f, 0.01f);
        }
        EXPECT_NEAR(sum, coins, 0.1f);
        EXPECT_EQ(found, placed);
        EXPECT_NEAR(battle.waveLists.back().waveGold, coins * lastWeight / totalWeight, 0.1f);
    }
}

TEST_F(ControllerTest, EvolutionIsSymmetricAndTerminates) {
    auto add = [&](const char* name, const char* evolveTo, int points) {
        data.enemies.Put(name, {.enemyName = name, .difficultPoint = points, .evolveTo = evolveTo});
        return *data.enemies.Find(name);
    };
    // "Nobody" is never registered, so this enemy's evolution leads nowhere.
    Enemy small = add("Small", "Large", 1), dangling = add("Lost", "Nobody", 1), one = add("One", "Other", 1);
    add("Large", "Large", 3);
    add("Other", "One", 1);   // a cycle that gains no points
    const Formation& row = *data.formations.Find("Row");
    auto evolve = [&](std::vector<Enemy> enemies) {
        GameWave wave;
        wave.enemySlots = row.enemyList;
        wave.enemies = std::move(enemies);
        wave.waveDifficult.mobType = 2;
        SetEnemyByWaveDiffcult(wave, row);
        return wave.enemies;
    };
    auto points = [](const std::vector<Enemy>& enemies) {
        int sum = 0;
        for (const Enemy& enemy : enemies) sum += enemy.difficultPoint;
        return sum;
    };
    for (int wave = 0; wave < 20; ++wave) {
        const std::vector<Enemy> evolved = evolve({small, small, small});
        // Three small enemies have 3 points, and one evolution adds 2. The picks are random, hence
        // the twenty rounds.
        EXPECT_GE(points(evolved), 5);   // it gives up after three picks that cannot evolve
        // The outer slots mirror each other, so they must evolve as a pair.
        EXPECT_EQ(evolved[0].enemyName, evolved[2].enemyName);
    }
    EXPECT_EQ(points(evolve({dangling, dangling, dangling})), 3);
    // Returning at all is half of this check: a loop waiting for more points would go round the
    // cycle forever.
    EXPECT_EQ(points(evolve({one, one, one})), 3);
}

TEST_F(ControllerTest, Progress) {
    // Progress is the finished waves plus the done part of the current one, over all waves. The
    // first case is (2 + 15 / 20) / 10 = 0.275, and the boss with 0.3 health left gives (4 + 0.7)
    // / 5 = 0.94. Minions can outnumber the wave, and then its part is 0, not negative.
    const struct {
        WaveType type;
        size_t waves, wave, waveSize, alive;
        float bossHealth, expected;
    } cases[] = {
        {WaveType::Formation, 10, 2, 20, 5, 0, 0.275f},
        {WaveType::Boss, 5, 4, 1, 1, 0.3f, 0.94f},
        {WaveType::Boss, 5, 4, 1, 0, 0, 1},
        {WaveType::Formation, 4, 1, 2, 3, 0, 0.25f},   // with minions
    };
    for (const auto& [type, waves, wave, waveSize, alive, bossHealth, expected] : cases) {
        data.formations.Put("Place", {.formationName = "Place", .waveType = type});
        battle.waveLists.assign(waves,
                                {.enemies = std::vector<Enemy>(waveSize), .formationName = "Place", .waveType = type});
        battle.currentWaveIndex = static_cast<int>(wave);
        battle.enemies.clear();
        for (size_t count = 0; count < alive; ++count) {
            auto* enemy = Node::Create("Enemy")->Add<BaseEnemy>();
            enemy->enemyType = type == WaveType::Boss ? EnemyType::Boss : EnemyType::Creep;
            enemy->health.Set(1);
            // Creeps get 0 here and still count as alive, because their part depends on how many
            // are listed, not on health.
            enemy->health.health = bossHealth;
            battle.AddEnemy(enemy);
        }
        EXPECT_FLOAT_EQ(battle.Progress(), expected);
    }
}

// The bonus values fit 1 + 0.04 times the fail score: 10 gives 1.4, the revive raises it to 18 and
// 1.72, the surrender to 23 and 1.92. The steps build on each other, so their order matters.
TEST_F(ControllerTest, DynamicDifficulty) {
    DataKeeper& keeper = *data.dataKeeper();
    PlayerPrefsC::SetInt(Static::usedynamicdifficulty, 1);
    PlayerPrefsC::SetInt(Static::dynamicbonusmax, 3);
    keeper.UpdateFailScore(10, 10, false);
    battle.currentLevelNumber = 10;
    battle.InitDynamicDifficulty(10);
    EXPECT_FLOAT_EQ(battle.dynamicDifBonusMod, 1.4f);
    battle.FailScoreRevive(true, 4);
    EXPECT_FLOAT_EQ(battle.dynamicDifBonusMod, 1.72f);
    battle.currentWaveIndex = 4;
    battle.FailScorePlayerSurrender();
    EXPECT_FLOAT_EQ(battle.dynamicDifBonusMod, 1.92f);
    battle.FailScorePassLevel(2);
    EXPECT_EQ(battle.levelFailScore, 12);   // half of 23, rounded up
    // Three stars clear the stored score, where two just halve it.
    battle.FailScorePassLevel(3);
    EXPECT_EQ(keeper.GetLevelFailScore(10, false), 0);
}

}   // namespace
